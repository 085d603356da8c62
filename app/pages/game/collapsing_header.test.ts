// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { CollapsingHeader } from './collapsing_header';

test('what lies hidden under the header takes no taps', () => {
  const [header, pages, row] = [
    document.createElement('header'),
    document.createElement('div'),
    document.createElement('a'),
  ];
  header.getBoundingClientRect = () => new DOMRect(0, 0, 375, 240);
  pages.append(row);
  const taps: number[] = [];
  pages.addEventListener('click', ({ clientY }) => taps.push(clientY));
  const collapsing = new CollapsingHeader({ header, pages, range: () => 165 });
  const click = (clientY: number, detail: number) =>
    row.dispatchEvent(new MouseEvent('click', { bubbles: true, clientY, detail }));
  click(100, 1);
  click(300, 1);
  // A key tells no place.
  click(0, 0);
  expect(taps).toEqual([300, 0]);
  collapsing.dispose();
});

test('for a tab that is only being made the header comes back', () => {
  const [header, pages] = [document.createElement('header'), document.createElement('div')];
  pages.innerHTML = '<div role="tabpanel" data-selected><ul></ul></div><div role="tabpanel"></div>';
  const [read, next] = pages.children;
  const collapsing = new CollapsingHeader({ header, pages, range: () => 165 });
  const list = read.firstElementChild!;
  list.scrollTop = 150;
  list.dispatchEvent(new Event('scroll'));
  expect(header.style.transform).toBe('translateY(-150px)');

  read.toggleAttribute('data-selected');
  next.toggleAttribute('data-selected');
  collapsing.adapt();
  expect(header.style.transform).toBe('translateY(0px)');
  collapsing.dispose();
});
