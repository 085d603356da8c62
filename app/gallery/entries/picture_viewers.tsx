import { CustomScaleRoute, PopRoute, pageStack } from '../../routers/page_stack';
import { NinePictureAllScreenShow, PreviewImagesWidget } from '../../routers/pages';
import type { Exhibit } from '../exhibit';

const pictures = ['common/img_blank', 'common/bigbutton', 'video_message/icon_heart_pressed'].map(
  (name) => `${location.origin}/assets/images/gold/${name}.png`,
);

function openers(open: (pictures: string[], index: number) => void) {
  const cases: [string, string[], number][] = [
    ['One', pictures.slice(0, 1), 1],
    ['Three, from the second', pictures, 1],
    ['Seven', [...pictures, ...pictures, ...pictures.slice(0, 1)], 0],
    ['Missing', ['/nowhere.png'], 0],
  ];
  return () => (
    <div className="flex flex-wrap gap-10 px-16">
      {cases.map(([name, list, index]) => (
        <button
          key={name}
          className="h-36 rounded-4 bg-gold px-12 text-white"
          onClick={() => open(list, index)}
        >
          {name}
        </button>
      ))}
    </div>
  );
}

export default {
  title: 'Picture viewers',
  states: {
    'A page': openers((images, index) =>
      pageStack.push(CustomScaleRoute(PreviewImagesWidget, { images, index })),
    ),
    'Over the page': openers((picList, index) =>
      pageStack.push(PopRoute(NinePictureAllScreenShow, { picList, index })),
    ),
  },
} satisfies Exhibit;
