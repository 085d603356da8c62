// Short texts for large counts.

export const SubStringUtil = {
  /** Counts from ten thousand on in units of it, cut to one decimal: 19999 gives "1.9w". */
  formatSubString(count: number | null): string {
    if (count === null || count < 10_000) return String(count ?? 0);
    const thousands = Math.floor(count / 1000);
    return `${Math.floor(thousands / 10)}.${thousands % 10}w`;
  },
};
