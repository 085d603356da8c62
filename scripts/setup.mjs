// Puts in place what the other scripts need. Runs on a bare Node, before any package is there.
import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';

/** Runs a command in view of the user. True when it succeeded. */
export function run(command, args, env = {}) {
  const options = { stdio: 'inherit', shell: true, env: { ...process.env, ...env } };
  return spawnSync([command, ...args].join(' '), options).status === 0;
}

export function installPackages() {
  const installed = 'node_modules/.package-lock.json';
  const isNew = () => statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs;
  // Where only the host has run, those for developing are missing.
  if (existsSync(installed) && isNew() && existsSync('node_modules/vitest')) return;
  console.log('Installing npm packages …');
  if (!run('npm', ['ci', '--include=dev', '--no-audit', '--no-fund'])) process.exit(1);
}

/** Installs Debian packages where that is possible; elsewhere says what to run, and returns false. */
export function installPrograms(...packages) {
  if (process.getuid?.() === 0 && find('apt-get')) {
    console.log(`Installing ${packages.join(', ')} …`);
    const env = { DEBIAN_FRONTEND: 'noninteractive' };
    // An old list may still offer last year's browser. Without a network, it has to do.
    run('apt-get', ['update', '-q']);
    if (run('apt-get', ['install', '-y', '-q', '--no-install-recommends', ...packages], env)) return true;
  }
  console.error(`Please install these first, for example with: sudo apt install ${packages.join(' ')}`);
  return false;
}

/** Where a program is, if it is installed. */
export function find(...names) {
  for (const name of names) {
    const look = process.platform === 'win32' ? 'where' : 'command -v';
    const found = spawnSync(`${look} ${name}`, { shell: true, encoding: 'utf8' }).stdout?.trim();
    if (found) return found;
  }
  return undefined;
}

export function hasFile(pattern) {
  return spawnSync('sh', ['-c', `ls ${pattern}`]).status === 0;
}

export function hasChineseFont() {
  return Boolean(find('fc-list')) && execFileSync('fc-list', [':lang=zh'], { encoding: 'utf8' }) !== '';
}
