// What the build does besides bundling: `import()` that can be tried again, the service worker with the list of files
// that it keeps, and compressed copies of the scripts for the host to send.
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { type Plugin, type Rolldown, build } from 'vite';
import { HASHED_FOLDER } from '../host/site.ts';
import { KEPT_PICTURES } from './vite_pictures.ts';

const WORKER = 'service_worker.js';
const IMPORT_MAP = 'importmap.json';
const KEPT = /\.(js|css|wasm)$/;
const COMPRESSED = /\.(js|css|wasm|json)$/;

export function appBuild(): Plugin {
  return {
    name: 'app-build',
    apply: 'build',
    config: () => ({
      build: {
        assetsDir: HASHED_FOLDER,
        cssCodeSplit: false,
        // `waitForFiles` fetches what a page needs; only the first page's files stand in the HTML.
        modulePreload: {
          polyfill: false,
          resolveDependencies: (_file, files, { hostType }) => (hostType === 'html' ? files : []),
        },
      },
    }),
    transformIndexHtml: async () => [
      { tag: 'script', children: await inlineScript('app/first_visit.ts'), injectTo: 'head-prepend' },
    ],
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
        waitForFiles(bundle);
        const worker = bundle[WORKER];
        if (worker?.type !== 'chunk') throw new Error('The service worker is missing from the build');
        const files = Object.keys(bundle)
          .filter((name) => KEPT.test(name) && name !== WORKER)
          .sort();
        const pictures = Object.values(bundle).find(
          (file) => file.type === 'asset' && file.names.includes(KEPT_PICTURES),
        );
        if (!pictures) throw new Error('The kept pictures are missing from the build');
        const kept = { files: files.map((name) => `/${name}`), pictures: `/${pictures.fileName}` };
        worker.code = `self.appFiles=${JSON.stringify(kept)};${worker.code}`;
      },
    },
    async writeBundle({ dir = '' }, bundle) {
      const files = Object.keys(bundle).filter((name) => COMPRESSED.test(name) && name !== WORKER);
      await Promise.all(files.map((name) => compress(join(dir, name))));
    },
  };
}

/** The scripts with which a page starts. */
export function scriptsOf(html: string): string[] {
  return [...html.matchAll(/(?:src|href)="\/([^"]+\.js)"/g)].map(([, file]) => file);
}

/** A source and what it imports, for the page itself. */
async function inlineScript(file: string): Promise<string> {
  const built = await build({
    configFile: false,
    logLevel: 'error',
    define: { __VERSION_NAME__: '""' },
    build: {
      write: false,
      modulePreload: false,
      rolldownOptions: { input: file, output: { format: 'iife' } },
    },
  });
  const [script] = 'output' in built ? built.output : [];
  if (script?.type !== 'chunk') throw new Error(`${file} wasn't built`);
  return script.code;
}

/** See `app/platform/code_files.ts`. */
function waitForFiles(bundle: Rolldown.OutputBundle) {
  const chunk = (file: string) => {
    const found = bundle[file];
    return found?.type === 'chunk' ? found : undefined;
  };
  const withImports = (file: string, found = new Set<string>()): Set<string> => {
    if (!found.has(file)) {
      found.add(file);
      chunk(file)?.imports.forEach((each) => withImports(each, found));
    }
    return found;
  };
  const source = (file: string) => {
    const found = bundle[file];
    return found?.type === 'asset' ? String(found.source) : '';
  };
  const there = new Set(scriptsOf(source('index.html')));
  // Scripts name each other by the import map, which stands in the page.
  const fileOf: Record<string, string> = JSON.parse(source(IMPORT_MAP)).imports;
  delete bundle[IMPORT_MAP];
  const nameOf = new Map(Object.entries(fileOf).map(([name, file]) => [file, name]));
  for (const file of Object.keys(bundle)) {
    const importer = chunk(file);
    if (!importer) continue;
    let waiting = 0;
    importer.code = importer.code.replaceAll(/\bimport\(([`'"])\.\/([^`'"]+)\1\)/g, (code, _quote, name) => {
      const files = [...withImports(fileOf[`/${HASHED_FOLDER}/${name}`].slice(1))];
      const missing = files
        .filter((each) => !there.has(each))
        .map((each) => nameOf.get(`/${each}`) ?? `/${each}`);
      waiting++;
      return `codeFiles(${JSON.stringify(missing)}).then(()=>${code})`;
    });
    if (waiting < importer.dynamicImports.length) {
      throw new Error(`${file} imports something that can't be tried again`);
    }
  }
}

async function compress(file: string) {
  const content = await readFile(file);
  const params = { [constants.BROTLI_PARAM_QUALITY]: 11, [constants.BROTLI_PARAM_SIZE_HINT]: content.length };
  await writeFile(`${file}.br`, await promisify(brotliCompress)(content, { params }));
  await writeFile(`${file}.gz`, await promisify(gzip)(content));
}
