import { AnchorEntity } from '../../model/anchor_entity';
import { RoomUserInfo } from '../../model/user_info';
import { CustomRoute, pageStack, showSheet } from '../../routers/page_stack';
import { AnchorInfoPage, ListPage, PersonPage2Widget, PersonPageGroupWidget } from '../../routers/pages';
import { PersonPageWidget } from '../../pages/people/pages';
import { ListKind } from '../../pages/people/list_kind';
import { ToastUtil } from '../../utils/toast_util';
import type { Exhibit } from '../exhibit';
import { opener } from '../opener';

const roomUserInfo = RoomUserInfo.create({ userid: '100001' });
const anchorEntity = AnchorEntity.create({ id: '100001' });
const tell = (value: unknown) => ToastUtil.show(`Called back with ${value}`);

const list = (listKind: ListKind) => opener(() => pageStack.push(CustomRoute(ListPage, { listKind })));

export default {
  title: 'People',
  states: {
    'A user in a room': opener(() => showSheet(PersonPageWidget, { roomUserInfo, ban: false })),
    'A user in the own room': opener(() => showSheet(PersonPageWidget, { roomUserInfo, ban: true })),
    'A member of a group': opener(() =>
      showSheet(PersonPageGroupWidget, {
        roomUserInfo,
        ban: false,
        groupId: '1',
        isGroupUser: true,
        doBan: tell,
      }),
    ),
    'An anchor on the air, to herself': opener(() =>
      showSheet(PersonPage2Widget, {
        anchorEntity,
        roomType: 1,
        list_type: ['足球', '篮球'],
        refreshRoomType: tell,
      }),
    ),
    "An anchor's home": opener(() => pageStack.push(CustomRoute(AnchorInfoPage, { anchor: anchorEntity }))),
    Reminders: list(ListKind.REMINDERS),
    Blacklist: list(ListKind.BLACKLIST),
    Follows: list(ListKind.FOLLOWS),
    Fans: list(ListKind.FANS),
  },
} satisfies Exhibit;
