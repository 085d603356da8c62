import { once } from 'node:events';
import { type OutgoingHttpHeaders, createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import fastify from 'fastify';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { KnownHosts } from './known_hosts';
import { isPublicAddress } from './public_address';
import { webPageRoutes } from './web_page';

const pages: Record<string, [OutgoingHttpHeaders, string | Buffer, number?]> = {
  '/plain': [{ 'content-type': 'text/html' }, '<head><title>\n球场 &amp; 新闻</title>'],
  '/old': [{ 'content-type': 'text/html; charset=gbk' }, Buffer.from('3c7469746c653ec7f2b3a1', 'hex')],
  '/odd': [{ 'content-type': 'text/html; charset=klingon' }, '<title>x'],
  '/beginnings': [{}, '<title '.repeat(18_000)],
  '/styled': [{}, '<link href="site.css" rel="stylesheet">'],
  '/scripted': [{}, "<title>活动</title><div id=root></div><script defer src='/app.js'></script>"],
  '/cut': [{ 'content-length': 999 }, '<title>活动</title><script src=app.js></script>'],
  '/rooted': [{}, '<p><img width=9 src="/upload/a.png">'],
  '/whole': [
    {},
    `<link rel="stylesheet" href="https://cdn.example/a.css"><link rel="icon" href="/a.png"><img src="a.png">
    <script async src="//cdn.example/a.js"></script><script>document.write('活动')</script>`,
  ],
  '/unframed': [{ 'x-frame-options': 'SAMEORIGIN' }, ''],
  '/policy': [{ 'content-security-policy': "default-src 'self'; frame-ancestors 'none'" }, ''],
  '/any': [{ 'x-frame-options': 'DENY', 'content-security-policy': 'frame-ancestors *' }, ''],
  '/moved': [{ location: '/plain' }, '', 302],
  '/inside': [{ location: 'http://127.0.0.2/' }, '', 302],
  '/loop': [{ location: '/loop' }, '', 302],
};
const web = createServer((request, response) => {
  const [headers, body, status = 200] = pages[request.url ?? ''];
  response.writeHead(status, headers).end(body);
});
const host = fastify();
let site: string;

beforeAll(async () => {
  await once(web.listen(0, '127.0.0.1'), 'listening');
  site = `127.0.0.1:${(web.address() as AddressInfo).port}`;
  host.register(webPageRoutes, new KnownHosts([site], 'http://127.0.0.1:1/', host.log));
});
afterAll(async () => {
  await host.close();
  web.close();
});

const find = (address: string) => host.inject({ url: '/web-page', query: { address } });

test.each([
  ['/plain', '/plain', '\n球场 &amp; 新闻', true],
  ['/old', '/old', '球场', true],
  ['/odd', '/odd', '', true],
  ['/styled', '/styled', '', false],
  ['/scripted', '/scripted', '活动', false],
  ['/cut', '/cut', '活动', false],
  ['/rooted', '/rooted', '', false],
  ['/whole', '/whole', '', true],
  ['/unframed', '/unframed', '', false],
  ['/policy', '/policy', '', false],
  ['/any', '/any', '', true],
  ['/moved', '/plain', '\n球场 &amp; 新闻', true],
])('%s', async (asked, path, title, canFrame) => {
  expect((await find(`http://${site}${asked}`)).json()).toEqual({
    address: `http://${site}${path}`,
    title,
    canFrame,
  });
});

test.each(['http://127.0.0.2/', 'http://localhost/', 'http://[::1]/', 'file:///etc/passwd', 'no address'])(
  'nothing is told about %s',
  async (address) => expect((await find(address)).json()).toEqual({ address, title: '', canFrame: false }),
);

test('a page that only begins titles holds nobody up', async () => {
  const start = performance.now();
  expect((await find(`http://${site}/beginnings`)).json()).toMatchObject({ title: '' });
  expect(performance.now() - start).toBeLessThan(300);
});

test('redirects lead neither inside nor round in circles', async () => {
  for (const address of [`http://${site}/inside`, `http://${site}/loop`]) {
    expect((await find(address)).json()).toEqual({ address, title: '', canFrame: false });
  }
});

test.each([
  ['8.8.8.8', true],
  ['2606:4700::1111', true],
  ['10.1.2.3', false],
  ['172.31.0.1', false],
  ['169.254.169.254', false],
  ['::ffff:10.0.0.1', false],
  ['fd00::1', false],
  ['2002:a00:1::', false],
])('%s is public: %s', (address, isPublic) => expect(isPublicAddress(address)).toBe(isPublic));
