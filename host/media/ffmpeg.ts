// Starts ffmpeg on what a phone sent or sends. Nothing that stands in there makes it open anything else.
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { text } from 'node:stream/consumers';
import { Refused } from '../refused';

interface Job {
  /** A file that the host has named, or `pipe:0` for what is written to the process's `stdin`. */
  from: string;
  /** Options for reading. */
  read?: readonly string[];
  /** Options for writing, and last where to: a file that the host has named, `pipe:1`, or an address of its own. */
  write: readonly string[];
  /** Kills the process. */
  signal: AbortSignal;
}

// A playlist in place of a recording would have it fetch whatever the playlist names.
const ONLY_RECORDINGS = 'matroska,webm,mov,mp4,m4a,ogg';
/** A file of a few bytes can claim a picture of any size. */
const MOST_PIXELS = 4096 * 4096;

export function startFfmpeg({ from, read = [], write, signal }: Job) {
  const safely = [
    ['-protocol_whitelist', from.startsWith('pipe:') ? 'pipe' : 'file'],
    ['-format_whitelist', ONLY_RECORDINGS],
    ['-max_pixels', `${MOST_PIXELS}`],
  ].flat();
  const child = spawn('ffmpeg', ['-y', '-loglevel', 'fatal', ...safely, ...read, '-i', from, ...write], {
    stdio: ['pipe', 'pipe', 'ignore'],
    signal,
    killSignal: 'SIGKILL',
  });
  // `close` follows, which is what callers wait for.
  child.on('error', () => {});
  // It stops reading where it finds out that this is no recording.
  child.stdin.on('error', () => {});
  if (from !== 'pipe:0') child.stdin.end();
  return child;
}

/** With this status ffmpeg ends on a signal. */
const TOLD_TO_END = 255;

/** False where the recording is none. */
export async function isDone(ffmpeg: ChildProcess): Promise<boolean> {
  const [status] = await once(ffmpeg, 'close');
  // For want of memory, or as systemd stops the host. The recording may be a good one.
  if (status === null || status === TOLD_TO_END) throw new Refused(503, 'Somebody else has ended ffmpeg');
  return status === 0;
}

const ONLY_READ = ['-c', 'copy', '-progress', 'pipe:1', '-f', 'null', '-'];

/** Seconds that a file plays; undefined for no recording. Browsers don't write it into theirs, so it is read through. */
export async function lengthOf(file: string, signal: AbortSignal): Promise<number | undefined> {
  const reading = startFfmpeg({ from: file, write: ONLY_READ, signal });
  const [reports, isRecording] = await Promise.all([text(reading.stdout), isDone(reading)]);
  const [, microseconds = 0] = /.*out_time_us=(\d+)/s.exec(reports) ?? [];
  return isRecording ? Number(microseconds) / 1e6 : undefined;
}
