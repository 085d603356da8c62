/** Whether an answer with that HTTP status says something about this moment alone: another try may end differently. */
export function isPassing(status: number): boolean {
  return status >= 500 || status === 408 || status === 429;
}
