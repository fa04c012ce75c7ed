#pragma once

namespace server {

class Player;

// What waits for the player, behind the red points of the lobby.
int waitingMails(const Player& player);
struct TaskCounts {
    int daily = 0, main = 0; // finished, and not claimed yet
};
TaskCounts finishedTasks(Player& player);

void tellNews(Player& player); // pushes these counts, the day and the VIP state, if somebody is there

} // namespace server
