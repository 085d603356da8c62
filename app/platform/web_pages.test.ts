// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { reply } from './reply_for_test';
import { send } from './transport';
import { webPages } from './web_pages';

vi.mock('./transport');

function hostFinds(address: string, title: string) {
  vi.mocked(send).mockResolvedValue(reply({ address, title, canFrame: true }));
}

test.each([
  ['\n“球场” &amp; &lt;新闻&gt;', '“球场” & <新闻>'],
  ['', ''],
])('the title %j reads %j', async (written, title) => {
  hostFinds('https://x.test/', written);
  expect((await webPages.find('https://x.test/')).title).toBe(title);
});

test('what is no address is shown by nobody, and is no fault', async () => {
  vi.mocked(send).mockResolvedValue(reply({ address: 'x', title: '', canFrame: false }));
  expect(await webPages.find('x')).toEqual({ address: 'x', title: '', frame: null });
});

test("only another server's page keeps its own origin", async () => {
  const rightsOf = async (address: string) => {
    hostFinds(address, '');
    return (await webPages.find(address)).frame?.sandbox;
  };
  expect(await rightsOf('https://x.test/')).toContain('allow-same-origin');
  expect(await rightsOf('http://x.test/')).not.toContain('allow-same-origin');
  expect(await rightsOf(`${location.origin}/`)).not.toContain('allow-same-origin');
});
