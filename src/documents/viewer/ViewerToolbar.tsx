import {
  ChevronLeft,
  ChevronRight,
  Download,
  File,
  Hand,
  Maximize,
  MoveHorizontal,
  RotateCw,
  SquareDashedMousePointer,
} from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { PointerMode } from './PagePaper.tsx';
import type { FitMode } from './pageScale.ts';

interface Props {
  readonly page: number;
  readonly pageCount: number;
  readonly onPage: (page: number) => void;
  /** 0 while it isn't known yet. */
  readonly scale: number;
  readonly onZoom: (direction: 1 | -1) => void;
  readonly onFit: (fit: FitMode) => void;
  readonly onRotate: () => void;
  readonly mode: PointerMode;
  readonly onMode: (mode: PointerMode) => void;
  readonly canSelect: boolean;
  readonly onFullscreen: () => void;
  readonly isDownloading: boolean;
  readonly onDownload: () => void;
}

export function ViewerToolbar(props: Props) {
  const { page, pageCount, onPage, scale, onZoom, onFit, onRotate, mode, onMode, canSelect } = props;
  const { t } = useTexts();
  return (
    <div className="pdf-tools">
      <IconButton
        icon={ChevronLeft}
        label={t('previous')}
        disabled={page <= 1}
        onPress={() => onPage(page - 1)}
      />
      <PageField page={page} pageCount={pageCount} onPage={onPage} />
      <span>/ {pageCount}</span>
      <IconButton
        icon={ChevronRight}
        label={t('next')}
        disabled={page >= pageCount}
        onPress={() => onPage(page + 1)}
      />
      <IconButton label={t('documents.zoomOut')} onPress={() => onZoom(-1)}>
        −
      </IconButton>
      <output aria-label={t('documents.zoom')}>{(scale * 100).toFixed(1)}%</output>
      <IconButton label={t('documents.zoomIn')} onPress={() => onZoom(1)}>
        +
      </IconButton>
      <IconButton icon={MoveHorizontal} label={t('documents.fitWidth')} onPress={() => onFit('WIDTH')} />
      <IconButton icon={File} label={t('documents.fitPage')} onPress={() => onFit('PAGE')} />
      <IconButton icon={RotateCw} label={t('documents.rotate')} onPress={onRotate} />
      <IconButton
        icon={Hand}
        label={t('documents.pan')}
        isPressed={mode === 'PAN'}
        onPress={() => onMode('PAN')}
      />
      {canSelect && (
        <IconButton
          icon={SquareDashedMousePointer}
          label={t('documents.selectArea')}
          isPressed={mode === 'SELECT'}
          onPress={() => onMode('SELECT')}
        />
      )}
      {document.fullscreenEnabled && (
        <IconButton icon={Maximize} label={t('documents.fullscreen')} onPress={props.onFullscreen} />
      )}
      <IconButton
        icon={Download}
        label={t('documents.download')}
        isRunning={props.isDownloading}
        onPress={props.onDownload}
      />
    </div>
  );
}

/** Turns to the page as soon as its number is valid. Any other text counts as unfinished. */
function PageField({ page, pageCount, onPage }: Pick<Props, 'page' | 'pageCount' | 'onPage'>) {
  const { t } = useTexts();
  const [typed, setTyped] = useState<string>();
  return (
    <input
      inputMode="numeric"
      aria-label={t('documents.page')}
      value={typed ?? page}
      onChange={({ target }) => {
        setTyped(target.value);
        const number = Number(target.value);
        if (/^\d+$/.test(target.value) && number >= 1 && number <= pageCount) onPage(number);
      }}
      onBlur={() => setTyped(undefined)}
    />
  );
}
