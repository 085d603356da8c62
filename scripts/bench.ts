// `npm run bench [word]`: runs the benchmarks, or those with the word in their file's name, one after another.
import { readdir } from 'node:fs/promises';

interface Benchmark {
  name: string;
  run(): Promise<{ isGood: boolean; text: string }>;
}

const folder = new URL('../e2e/bench/', import.meta.url);
const word = process.argv[2] ?? '';
for (const file of (await readdir(folder)).filter((each) => each.includes(word))) {
  const { name, run }: Benchmark = await import(new URL(file, folder).href);
  console.log(`\n${name}`);
  const { isGood, text } = await run();
  console.log(`${isGood ? '✓' : '✗'} ${text}`);
  if (!isGood) process.exitCode = 1;
}
