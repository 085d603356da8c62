/** What one request or frame throws, unforeseen, ends that one alone and not the process. */
export function outliveFaults() {
  for (const fault of ['uncaughtException', 'unhandledRejection']) process.on(fault, console.error);
}
