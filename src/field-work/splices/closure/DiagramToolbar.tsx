import { RotateCcw, X, ZoomIn, ZoomOut } from 'lucide-react';
import { shortenUuid } from '../../../core/display/shortenUuid.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';
import { sourceTubeName, targetTubeName } from './spliceWords.ts';
import { canZoom, zoomBy } from './zoomSteps.ts';

interface Props {
  readonly zoom: number;
  readonly onZoom: (zoom: number) => void;
  readonly focused: SpliceRow | undefined;
  readonly onClear: () => void;
}

/** Names the highlighted splice, and zooms the diagram. */
export function DiagramToolbar({ zoom, onZoom, focused, onClear }: Props) {
  const { t } = useTexts();
  return (
    <div className="diagram-toolbar">
      <p role="status" className="soft">
        {focused
          ? t('muffeSplice.focusActive', {
              source: sourceTubeName(focused),
              target: targetTubeName(focused),
              dest: shortenUuid(focused.targetPeerLabel || focused.targetCableLabel).primary,
            })
          : t('muffeSplice.focusHint')}
      </p>
      {focused && (
        <button
          type="button"
          className="icon"
          title={t('muffePlan.clearHighlight')}
          aria-label={t('muffePlan.clearHighlight')}
          onClick={onClear}
        >
          <X size={24} aria-hidden />
        </button>
      )}
      <fieldset aria-label={t('muffeSplice.zoomControls')}>
        {zoom !== 1 && (
          <button
            type="button"
            className="icon"
            title={t('muffeSplice.zoomReset')}
            aria-label={t('muffeSplice.zoomReset')}
            onClick={() => onZoom(1)}
          >
            <RotateCcw size={24} aria-hidden />
          </button>
        )}
        <button
          type="button"
          className="icon"
          title={t('muffeSplice.zoomOut')}
          aria-label={t('muffeSplice.zoomOut')}
          disabled={!canZoom(zoom, -1)}
          onClick={() => onZoom(zoomBy(zoom, -1))}
        >
          <ZoomOut size={24} aria-hidden />
        </button>
        <span>{Math.round(zoom * 100)}%</span>
        <button
          type="button"
          className="icon"
          title={t('muffeSplice.zoomIn')}
          aria-label={t('muffeSplice.zoomIn')}
          disabled={!canZoom(zoom, 1)}
          onClick={() => onZoom(zoomBy(zoom, 1))}
        >
          <ZoomIn size={24} aria-hidden />
        </button>
      </fieldset>
    </div>
  );
}
