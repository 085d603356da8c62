// @vitest-environment jsdom
// What becomes of an anchor's room when its changes overtake each other.
import { expect, test, vi } from 'vitest';
import { backendAnswers } from '../../http/backend_for_test';
import { AnchorEntity } from '../../model/anchor_entity';
import { SpUtil } from '../../platform/sp_util';
import { send } from '../../platform/transport';
import { reply } from '../../platform/reply_for_test';
import { startPhone } from '../phone_for_test';
import { OwnRoom } from './own_room';

vi.mock('../../platform/transport');

test('of two types the later one stays, also when the answer to the first is lost', async () => {
  await startPhone();
  SpUtil.putObjectList('roomType', [{ id: 1 }, { id: 2 }]);
  const stored: unknown[] = [];
  vi.mocked(send).mockImplementation(async ({ body }) => {
    const isLost = stored.push(JSON.parse(String(body)).roomTypeId) === 1;
    await new Promise((resolve) => setTimeout(resolve, 50));
    return isLost ? null : reply({});
  });
  const room = new OwnRoom();
  void room.chooseType(0);
  void room.chooseType(1);
  await vi.advanceTimersByTimeAsync(15_000);
  expect([stored.at(-1), room.anchorEntity.roomTypeId]).toEqual([2, 2]);
});

test('a tag that is added while another is being saved, on whatever page, takes nothing away', async () => {
  await startPhone();
  let stored = '';
  backendAnswers({
    'PUT room/tags': async ({ tags }: { tags: string }) => {
      await new Promise((resolve) => setTimeout(resolve, 5000));
      stored = tags;
    },
  });
  const room = new OwnRoom();
  void room.addTag('英超');
  const samePageAgain = new OwnRoom(AnchorEntity.create({ id: room.anchorEntity.id }));
  void samePageAgain.addTag('解说');
  void room.removeTag('英超');
  void room.addTag('德比');
  await vi.advanceTimersByTimeAsync(20_000);
  expect([stored, room.tags]).toEqual(['解说,德比', ['解说', '德比']]);
});
