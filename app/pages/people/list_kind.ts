// The lists of people that `ListPage` shows.
export const ListKind = { REMINDERS: 0, BLACKLIST: 1, FOLLOWS: 2, FANS: 3 } as const;
export type ListKind = (typeof ListKind)[keyof typeof ListKind];
