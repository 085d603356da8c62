// The page on which the viewer chooses the competitions of a sport.
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import type { GameScoreSelectModel } from '../../model/game_score';
import { usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { ButtonDefault } from '../../widget/buttons/button_default';
import { LoadedScroll } from '../../widget/lists/loaded_scroll';
import { TitleBar } from '../../widget/bars/title_bar';
import { GameScoreSelectController } from './game_score_select_controller';

export const GameScoreSelect = observer(function GameScoreSelect() {
  const state = usePageState((page) => new GameScoreSelectController(page));
  const headings = useRef(new Map<string | null, HTMLElement>());
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="赛事选择" />
      <div className="relative min-h-0 grow">
        <LoadedScroll loaded={state.competitions} onRefresh={state.competitions.retry}>
          {(letters) =>
            letters.length > 0 && (
              <div className="pr-[0.72rem] pb-16 pl-[0.24rem]">
                {letters.map(({ letter, models }) => (
                  <section key={letter}>
                    <h2
                      ref={(heading) => void (heading && headings.current.set(letter, heading))}
                      className="flex h-[0.56rem] items-center text-[0.24rem] text-slate"
                    >
                      {letter}
                    </h2>
                    <div className="grid grid-cols-3 gap-[0.12rem]">
                      {models?.map((competition) => (
                        <GameScoreSelectItem
                          key={competition.id}
                          competition={competition}
                          onTap={state.toggle}
                        />
                      ))}
                    </div>
                  </section>
                ))}
              </div>
            )
          }
        </LoadedScroll>
        <nav
          className="absolute top-1/2 right-[0.08rem] flex max-h-full -translate-y-1/2 flex-col rounded-full bg-white py-6 text-[0.22rem] text-slate shadow-[0_1px_6px_rgb(0_0_0/8%)] empty:hidden"
          aria-label="字母"
        >
          {state.letters.map(({ letter }) => (
            <button
              key={letter}
              className="pressable min-h-0 w-[0.52rem] flex-[0_1_0.44rem] leading-none"
              onClick={() => headings.current.get(letter)?.scrollIntoView()}
            >
              {letter}
            </button>
          ))}
        </nav>
      </div>
      <footer className="shrink-0 border-t-[0.5px] border-line bg-white pb-safe">
        <div className="flex h-52 items-center text-14">
          <button className="pressable h-full px-16" onClick={state.selectAll}>
            全选
          </button>
          <button className="pressable h-full px-16" onClick={state.reverse}>
            反选
          </button>
          <span className="grow text-right text-13 text-slate">已选{state.count}场</span>
          <div className="px-16">
            <ButtonDefault text="确认" fontSize={14} height={34} minWidth={90} onTap={state.save} />
          </div>
        </div>
      </footer>
    </div>
  );
});

interface ItemProps {
  competition: GameScoreSelectModel;
  onTap: (competition: GameScoreSelectModel) => void;
}

const GameScoreSelectItem = observer(function GameScoreSelectItem({ competition, onTap }: ItemProps) {
  return (
    <button
      className="pressable flex h-[0.64rem] min-w-0 items-center gap-[0.08rem] rounded-4 bg-white px-[0.12rem] text-left text-[0.22rem]"
      aria-pressed={competition.status === true}
      onClick={() => onTap(competition)}
    >
      <img
        src={ownPicture(competition.status ? 'common/pressed' : 'common/unpressed')}
        alt=""
        className="size-[0.28rem]"
      />
      <span className="line-clamp-2 min-w-0 leading-[1.2] [overflow-wrap:anywhere]">{competition.name}</span>
    </button>
  );
});
