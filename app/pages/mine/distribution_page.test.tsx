// @vitest-environment jsdom
// What the agent programme's page says of its months, in words of its own.
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { backendAnswers } from '../../http/backend_for_test';
import { PageStackView } from '../../routers/page_stack_view';
import { open, signInAnn, startPhone } from '../phone_for_test';
import { DistributionPage } from './distribution_page';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

test('an agent chooses the month by its own words', async () => {
  await startPhone();
  vi.setSystemTime(new Date(2026, 2, 5));
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  signInAnn();
  backendAnswers({ 'GET agent': {}, 'GET agent/todayIncome': '5', 'GET agent/dailyIncome/list': [] });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () => {
    open(DistributionPage, {});
    root.render(<PageStackView />);
  });
  const button = (text: string) =>
    [...document.querySelectorAll('button')].find(({ textContent }) => textContent === text);
  await act(async () => button('2026-03')?.click());
  expect(document.querySelector('[role=dialog]')?.textContent).toMatch(/2026 年.*3 月/);
  expect(button('确定')).toBeDefined();
  await act(async () => root.unmount());
});
