import { useEffect, useRef, useState } from 'react';
import { useTexts } from '../translations/useTexts.ts';
import { useLocalPhoto } from './useLocalPhoto.ts';

interface Props {
  readonly operationId: string;
  readonly onOpen: () => void;
}

/** Thumbnail of a queued photo. Decrypts the image only when it first becomes visible. */
export function LocalPhotoThumb({ operationId, onOpen }: Props) {
  const { t } = useTexts();
  const button = useRef<HTMLButtonElement>(null);
  const [isSeen, setIsSeen] = useState(false);
  const { url } = useLocalPhoto(isSeen ? operationId : undefined, { thumbnail: true });

  useEffect(() => {
    if (!button.current || isSeen) return;
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) setIsSeen(true);
    });
    observer.observe(button.current);
    return () => observer.disconnect();
  }, [isSeen]);

  return (
    <button ref={button} type="button" className="photo-thumb" aria-label={t('photos.open')} onClick={onOpen}>
      {url ? <img src={url} alt={t('photos.title')} /> : <small>{t('photos.local')}</small>}
    </button>
  );
}
