// Says how much compressed script a phone loads before the home tab shows, and fails when that is too much.
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { Manifest } from 'vite';

const LIMIT = 200;
const folder = 'dist/app';

const manifest: Manifest = JSON.parse(readFileSync(join(folder, '.vite/manifest.json'), 'utf8'));
const loaded = new Set<string>();

function load(name: string) {
  const { file, imports = [] } = manifest[name];
  if (loaded.has(file)) return;
  loaded.add(file);
  imports.forEach(load);
}

['index.html', 'pages/index_page.tsx', 'pages/home/home_page.tsx'].forEach(load);
const bytes = [...loaded].reduce((sum, file) => sum + statSync(join(folder, `${file}.gz`)).size, 0);
console.log(`Script before the home tab: ${(bytes / 1024).toFixed(1)} KB compressed (limit ${LIMIT} KB)`);
if (bytes > LIMIT * 1024) process.exitCode = 1;
