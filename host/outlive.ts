/** What one request or frame throws, unforeseen, ends that one alone and not the process. */
export function outliveFaults(tell: (fault: unknown) => void = console.error) {
  for (const kind of ['uncaughtException', 'unhandledRejection']) process.on(kind, (fault) => tell(fault));
}
