#pragma once

#include <functional>
#include <utility>

#include "shell/GameNet.h"

// Hands on the error, or does something with the reply's data and then hands on that.
inline GameNet::Callback withData(GameNet::Callback callback,
                                  std::function<void(const Record& data)> apply = {}) {
    return
        [callback = std::move(callback), apply = std::move(apply)](const Record& err, const Record& reply) {
            const Record& data = reply["data"];
            if (!err && apply) apply(data);
            if (callback) callback(err, err ? Record() : data);
        };
}
