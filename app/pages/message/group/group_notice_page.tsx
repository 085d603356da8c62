// A group's notice in full.
import { observer } from 'mobx-react-lite';
import type { Group } from '../../../model/group';
import { FaceImage } from '../../../widget/pictures/face_image';
import { TitleBar } from '../../../widget/bars/title_bar';
import { AboutTime } from '../../../widget/texts/about_time';
import { membersOf } from '../engine/group_cache';

export const GroupNoticePage = observer(function GroupNoticePage({ group }: { group: Group }) {
  const [owner] = membersOf(group);
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title="群公告" />
      <div className="h-10 shrink-0 bg-paper" />
      <div className="selectable no-scrollbar min-h-0 grow overflow-y-auto p-12 pb-safe">
        {owner && (
          <div className="mb-12 flex items-center gap-8">
            <FaceImage src={owner.face} className="size-45 shrink-0 rounded-full" />
            <div className="min-w-0">
              <p className="truncate text-16 font-semibold">{owner.nickname}</p>
              <p className="truncate text-12 text-mist">
                <AboutTime time={group.addTime ?? 0} pattern="yyyy-MM-dd HH:mm:ss" />
              </p>
            </div>
          </div>
        )}
        <p className="text-14 wrap-anywhere whitespace-pre-wrap">{group.notice}</p>
      </div>
    </div>
  );
});
