import type { PreviewKvz } from '../../core/contracts/importPreview.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import { ShowInPdfButton } from '../pdf/ShowInPdfButton.tsx';
import { KnownColorDot } from '../shared/KnownColorDot.tsx';
import { nameDuct } from './nameDuct.ts';
import { PreviewRow } from './PreviewRow.tsx';

interface Props {
  readonly kvz: PreviewKvz;
  readonly onShowInPdf: ShowInPdf | undefined;
}

export function KvzRow({ kvz, onShowInPdf }: Props) {
  const { t } = useTexts();
  return (
    <PreviewRow
      title={kvz.number}
      badge={`${t('projectImport.preview.plannedCassettes')}: ${kvz.plannedCassettes}`}
      place={kvz.address}
      action={<ShowInPdfButton source={kvz} label={kvz.number} onShowInPdf={onShowInPdf} />}
    >
      {t('projectImport.preview.linkedCables')}:{' '}
      <ColoredName mark={<KnownColorDot color={kvz.incomingCableColor} />}>
        {kvz.incomingCableDesignation} · {nameDuct(kvz.incomingDuctSpec, kvz.incomingCableColor)}
      </ColoredName>
      {kvz.isDirectFromPop && ` · ${t('projectImport.preview.directFromPop')}`}
    </PreviewRow>
  );
}
