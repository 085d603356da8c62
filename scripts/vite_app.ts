// What the build does besides bundling: the service worker with the list of files that it keeps, and compressed
// copies of the scripts for the host to send.
import { createHash } from 'node:crypto';
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { Plugin } from 'vite';
import { HASHED_FOLDER } from '../host/site.ts';

const WORKER = 'service_worker.js';
const KEPT = /\.(js|css|wasm)$/;

export function appBuild(): Plugin {
  return {
    name: 'app-build',
    apply: 'build',
    config: () => ({ build: { assetsDir: HASHED_FOLDER } }),
    buildStart() {
      this.emitFile({
        type: 'chunk',
        id: join(import.meta.dirname, '../app/service_worker/main.ts'),
        fileName: WORKER,
      });
    },
    generateBundle: {
      order: 'post',
      handler(_options, bundle) {
        const worker = bundle[WORKER];
        if (worker?.type !== 'chunk') throw new Error('The service worker is missing from the build');
        const files = Object.keys(bundle)
          .filter((name) => KEPT.test(name) && name !== WORKER)
          .sort();
        const version = createHash('sha256').update(files.join()).digest('hex').slice(0, 12);
        const kept = { version, files: files.map((name) => `/${name}`) };
        worker.code = `self.appFiles=${JSON.stringify(kept)};${worker.code}`;
      },
    },
    async writeBundle({ dir = '' }, bundle) {
      const files = Object.keys(bundle).filter((name) => KEPT.test(name) && name !== WORKER);
      await Promise.all(files.map((name) => compress(join(dir, name))));
    },
  };
}

async function compress(file: string) {
  const content = await readFile(file);
  const params = { [constants.BROTLI_PARAM_QUALITY]: 9, [constants.BROTLI_PARAM_SIZE_HINT]: content.length };
  await writeFile(`${file}.br`, await promisify(brotliCompress)(content, { params }));
  await writeFile(`${file}.gz`, await promisify(gzip)(content));
}
