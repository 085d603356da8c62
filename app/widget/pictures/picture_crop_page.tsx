// Cuts a square, or another form, out of a picture: `CustomRoute(PictureCropPage, { picture, onCrop })`.
import { useRef, useState } from 'react';
import Cropper, { type Area } from 'react-easy-crop';
import { cutPicture } from '../../platform/media';
import { usePage } from '../../routers/page_context';
import { ToastUtil } from '../../utils/toast_util';
import { TitleBar } from '../bars/title_bar';
import { useAddressOf } from './blob_image';

interface Props {
  picture: Blob;
  onCrop: (cropped: Blob) => void;
  /** Width by height of the cut. */
  aspect?: number;
}

export function PictureCropPage({ picture, onCrop, aspect = 1 }: Props) {
  const page = usePage();
  const address = useAddressOf(picture);
  const [crop, setCrop] = useState({ x: 0, y: 0 });
  const [zoom, setZoom] = useState(1);
  const area = useRef<Area>(null);

  function giveUp() {
    if (page.isClosing) return;
    page.close();
    ToastUtil.show('图片无法打开，请换一张');
  }

  async function finish() {
    if (!area.current || page.isClosing) return;
    page.close();
    try {
      onCrop(await cutPicture(picture, area.current));
    } catch {
      ToastUtil.show('图片处理失败，请换一张');
    }
  }

  return (
    <div className="flex h-full flex-col bg-midnight">
      <TitleBar
        title="图片裁剪"
        className="bg-gold"
        isDark
        action={
          <button className="pressable -mr-16 h-45 px-16 font-semibold" onClick={finish}>
            完成
          </button>
        }
      />
      <div className="flex grow items-center overflow-hidden">
        {address && (
          <div className="relative w-full" style={{ aspectRatio: aspect }}>
            <Cropper
              objectFit="cover"
              showGrid={false}
              style={{ containerStyle: { overflow: 'visible' } }}
              image={address}
              aspect={aspect}
              crop={crop}
              zoom={zoom}
              maxZoom={5}
              onCropChange={setCrop}
              onZoomChange={setZoom}
              onCropComplete={(_, pixels) => (area.current = pixels)}
              mediaProps={{ alt: '', onError: giveUp }}
            />
          </div>
        )}
      </div>
      <p className="pt-16 pb-safe text-center text-12 text-white/60">
        <span className="mb-16 block">拖动或双指缩放，选择要显示的部分</span>
      </p>
    </div>
  );
}
