"""Sounds and music from recipes."""


def jobs(folder, target):
    return []
