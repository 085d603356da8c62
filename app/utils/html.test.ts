// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { Constant } from '../constant/constant';
import { cleanHtml } from './html';

runInAction(() => (Constant.pictureUrl = 'https://pictures.test/'));

test.each([
  ['scripts', '<p>a<script>alert(1)</script></p>', '<p>a</p>'],
  ['handlers', '<p onclick="alert(1)">a</p><b onmouseover=x>b</b>', '<p>a</p><b>b</b>'],
  [
    'frames, forms and styles',
    '<iframe src="https://x.test"></iframe><form><input></form><style>*{}</style>',
    '',
  ],
  ['drawings with handlers', '<svg onload=alert(1)><a href="javascript:x"></a></svg>', ''],
  [
    'looks that could cover the app',
    '<div style="position:fixed" class="absolute" id="app">a</div>',
    '<div>a</div>',
  ],
  ['comments and broken markup', '<!-- x --><p>a<b>b', '<p>a<b>b</b></p>'],
])('drops %s', (_, html, clean) => expect(cleanHtml(html)).toBe(clean));

test.each(['javascript:alert(1)', ' JaVa\tscript:alert(1)', 'data:text/html,x', 'vbscript:x', '/path'])(
  'makes no link of %s',
  (address) => {
    const holder = document.createElement('div');
    holder.innerHTML = cleanHtml(`<a href="${address}">a</a>`);
    expect(holder.querySelector('a')?.hasAttribute('href')).toBe(false);
    expect(holder.textContent).toBe('a');
  },
);

test('links open outside, without a way back to the app', () => {
  expect(cleanHtml('<a href="https://x.test/?a=1" target="_self">x</a>')).toBe(
    '<a href="https://x.test/?a=1" target="_blank" rel="noopener noreferrer">x</a>',
  );
});

test('cells stay as wide as they are', () => {
  const table = '<table><tbody><tr><td colspan="2">a</td></tr></tbody></table>';
  expect(cleanHtml(table)).toBe(table);
});

test.each([
  ['width="480" height="320"', ' width="480" height="320"'],
  ['width="1" height="99999"', ''],
  ['width="100%"', ''],
])('a picture with %s', (size, kept) =>
  expect(cleanHtml(`<img src="https://x.test/a.png" ${size}>`)).toBe(
    `<img src="https://x.test/a.png"${kept}>`,
  ),
);

test.each(['x.test/a', '//x.test/a'])('%s is a link too, without its scheme', (address) => {
  expect(cleanHtml(`<a href="${address}">a</a>`)).toContain('href="https://x.test/a"');
});

test('blocks stay blocks, whatever they are called', () => {
  const blocks = '<header>a</header><section><center>b</center></section><article>c</article>';
  expect(cleanHtml(blocks)).toBe(blocks);
});

test('pictures come from the picture host, or from where they say', () => {
  expect(cleanHtml('<img src="/images/a.png" onerror="alert(1)">')).toBe(
    '<img src="https://pictures.test/images/a.png">',
  );
  for (const address of ['https://x.test/a.png', '//x.test/a.png']) {
    expect(cleanHtml(`<img src="${address}">`)).toContain('<img src="https://x.test/a.png"');
  }
  expect(cleanHtml('<img src="javascript:alert(1)">')).not.toContain('"javascript:');
});

test.each([
  ['alone', 'data-src="//x.test/a.png" data-w="900"', 'https://x.test/a.png'],
  [
    'beside a stand-in',
    'src="data:image/gif;base64,R0" data-src="https://x.test/a.png"',
    'https://x.test/a.png',
  ],
  [
    'beside a stand-in with an address',
    'src="https://x.test/blank.gif" data-src="https://x.test/a.png"',
    'https://x.test/a.png',
  ],
  ['on a host without https', 'data-src="http://x.test/a.png"', `${location.origin}/relay/http/x.test/a.png`],
  [
    'that the operator has copied',
    'src="a.png" data-src="http://x.test/a.png"',
    'https://pictures.test/a.png',
  ],
  [
    'that the operator has copied, with its full address',
    'src="https://pictures.test/a.png" data-src="https://x.test/a.png"',
    'https://pictures.test/a.png',
  ],
  ['that is no address', 'src="https://x.test/a.png" data-src="javascript:alert(1)"', 'https://x.test/a.png'],
])('finds a picture that a script should load: %s', (_, attributes, address) => {
  const holder = document.createElement('div');
  holder.innerHTML = cleanHtml(`<img ${attributes}>`);
  expect(holder.querySelector('img')?.getAttribute('src')).toBe(address);
  expect(holder.innerHTML).not.toContain('data-');
});
