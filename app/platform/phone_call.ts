// The phone's calls.
export const phoneCall = {
  start(number: string): void {
    location.href = `tel:${number}`;
  },
};
