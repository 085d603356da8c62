// Says how much compressed script a phone loads before the home tab shows, and fails when that is too much.
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { scriptsOf } from './vite_app';

const LIMIT = 140;
const folder = 'dist/app';

const scripts = scriptsOf(readFileSync(join(folder, 'index.html'), 'utf8'));
const bytes = scripts.reduce((sum, file) => sum + statSync(join(folder, `${file}.gz`)).size, 0);
console.log(`Script before the home tab: ${(bytes / 1024).toFixed(1)} KB compressed (limit ${LIMIT} KB)`);
if (scripts.length === 0 || bytes > LIMIT * 1024) process.exitCode = 1;
