// A page of pictures that can be zoomed. Opened by `CustomScaleRoute(PreviewImagesWidget, { images })`.
import { clsx } from 'clsx';
import { PictureGallery } from './picture_gallery';

interface Props {
  /** Addresses, or paths of the app's files. */
  images: readonly string[];
  index?: number;
}

export function PreviewImagesWidget({ images, index = 0 }: Props) {
  return (
    <PictureGallery
      pictures={images}
      start={index}
      dots={(shown) =>
        images.length > 1 && (
          <div className="pointer-events-none absolute inset-x-0 bottom-10 flex flex-wrap justify-center pb-safe">
            {images.map((_, dot) => (
              <i
                key={dot}
                className={clsx('m-5 size-5 rounded-full', dot === shown ? 'bg-white' : 'bg-[#9e9e9e]')}
              />
            ))}
          </div>
        )
      }
    />
  );
}
