import type { PreviewEvsUnit } from '../../core/contracts/importPreview.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PreviewRow } from './PreviewRow.tsx';

export function EvsRow({ evs }: { readonly evs: PreviewEvsUnit }) {
  const { t } = useTexts();
  return (
    <PreviewRow
      title={`${evs.popDesignation} · EVS ${evs.number}`}
      badge={`${t('projectImport.preview.occupiedSlots')}: ${evs.occupiedCount}/${evs.totalPositions}`}
      place={evs.cableHints.join(', ')}
    >
      {t('projectImport.preview.cassettesCount')} · {t('projectImport.preview.freeSlots')}: {evs.freeCount}
    </PreviewRow>
  );
}
