// Who is heard: one player at a time, whatever its kind.

export interface Sounding {
  /** Somebody else is heard now, or no longer. */
  yieldSound(isSilent: boolean): void;
}

/** The last one is heard; a live stream below it waits for its end. */
const players: Sounding[] = [];

export const sound = {
  take(player: Sounding): void {
    const heard = players.at(-1);
    if (heard === player) return;
    remove(player);
    players.push(player);
    heard?.yieldSound(true);
  },

  give(player: Sounding): void {
    const wasHeard = players.at(-1) === player;
    remove(player);
    if (wasHeard) players.at(-1)?.yieldSound(false);
  },
};

function remove(player: Sounding): void {
  const place = players.indexOf(player);
  if (place >= 0) players.splice(place, 1);
}
