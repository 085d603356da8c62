// `npm test`: every check, the unit tests, the build and the browser tests. The last line tells the sum.
import { readFileSync, rmSync } from 'node:fs';
import { find, hasFile, hasChineseFont, installPackages, installPrograms, run } from './setup.mjs';

installPackages();
if (!find('ffmpeg') && !installPrograms('ffmpeg')) process.exit(1);
const browsers = ['chromium', 'chromium-browser', 'google-chrome'];
const missing = [
  !find(...browsers) && 'chromium',
  !find('firefox-esr') && 'firefox-esr',
  !find('WebKitWebDriver') && 'webkit2gtk-driver',
  // WebKit's screen, and what it plays H.264 with.
  !find('Xvfb') && 'xvfb',
  !hasFile('/usr/lib/*/gstreamer-1.0/libgstvideoparsersbad.so') && 'gstreamer1.0-plugins-bad',
  !hasFile('/usr/lib/*/gstreamer-1.0/libgstlibav.so') && 'gstreamer1.0-libav',
  !hasChineseFont() && 'fontconfig',
  !hasChineseFont() && 'fonts-noto-cjk',
].filter(Boolean);
// Not every system has all of them. The other checks run without.
const isComplete = missing.length === 0 || installPrograms(...missing);

const sum = { passed: 0, failed: 0, skipped: 0 };
const faults = [];
const secondTries = [];

check('Style', 'prettier', '--check', '--log-level', 'warn', '.');
check('Lint', 'oxlint');
check('Types', 'tsc');
check('Types of the service worker', 'tsc', '-p', 'app/service_worker');
tests('Unit tests');
step('Build', run('npm', ['run', 'build']));
// Once here, or every test file's backend would draw them at the same time.
check('Clips', 'tsx', 'backend/clips/make.ts');
if (find(...browsers)) tests('Browser tests', '--config', 'vitest.e2e.config.ts');
else step('Browser tests', false);
if (!isComplete) faults.push(`what needs ${missing.join(', ')}`);

if (secondTries.length) console.error('\nPassed only at the second try; mend what made the first one fail:');
for (const { fullName, why } of secondTries) console.error(`- ${fullName}: ${why.split('\n')[0]}`);
if (faults.length) console.error(`\nNot passed: ${faults.join(', ')}`);
console.log(`\n${sum.passed} passed, ${sum.failed} failed${sum.skipped ? `, ${sum.skipped} skipped` : ''}`);
process.exit(faults.length ? 1 : 0);

function check(name, tool, ...args) {
  step(name, run('npx', ['--no-install', tool, ...args]));
}

function tests(name, ...args) {
  const results = 'node_modules/.cache/results.json';
  rmSync(results, { force: true });
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${results}`];
  const passed = run('npx', ['--no-install', 'vitest', 'run', ...reporters, ...args], {
    CHROMIUM: find(...browsers),
  });
  step(name, passed);
  try {
    const { numPassedTests, numFailedTests, numPendingTests, testResults } = JSON.parse(
      readFileSync(results, 'utf8'),
    );
    sum.passed += numPassedTests;
    sum.failed += numFailedTests;
    sum.skipped += numPendingTests;
    for (const { status, failureMessages, fullName } of testResults.flatMap(
      (file) => file.assertionResults,
    )) {
      if (status === 'passed' && failureMessages.length)
        secondTries.push({ fullName, why: failureMessages[0] });
    }
  } catch {
    faults.push(`${name} (no results)`);
  }
}

function step(name, passed) {
  console.log(`${passed ? '✓' : '✗'} ${name}`);
  if (!passed) faults.push(name);
}
