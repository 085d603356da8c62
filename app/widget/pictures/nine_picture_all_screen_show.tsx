// Pictures over the current page, with dots to tap. Opened by `PopRoute(NinePictureAllScreenShow, { picList })`.
import { clsx } from 'clsx';
import { PictureGallery } from './picture_gallery';

interface Props {
  /** Addresses, or paths of the app's files. */
  picList: readonly string[];
  index?: number;
}

export function NinePictureAllScreenShow({ picList, index = 0 }: Props) {
  const count = picList.length;
  return (
    <div className="h-full animate-[fade-in_.2s]">
      <PictureGallery
        pictures={picList}
        start={index}
        dots={(shown, show) => (
          <div className="absolute inset-x-0 bottom-0 flex justify-center pb-safe">
            <div className={clsx('flex h-50', count < 3 ? 'w-50' : count < 6 ? 'w-100' : 'w-200')}>
              {picList.map((_, dot) => (
                <button
                  key={dot}
                  className="flex flex-1 items-center justify-center"
                  aria-label={`第${dot + 1}张`}
                  aria-current={dot === shown}
                  onClick={() => show(dot)}
                >
                  <i className={clsx('size-10 rounded-full', dot === shown ? 'bg-white' : 'bg-[#9e9e9e]')} />
                </button>
              ))}
            </div>
          </div>
        )}
      />
    </div>
  );
}
