import type { PreviewCable } from '../../core/contracts/importPreview.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import { ShowInPdfButton } from '../pdf/ShowInPdfButton.tsx';
import { KnownColorDot } from '../shared/KnownColorDot.tsx';
import { nameDuct } from './nameDuct.ts';
import { PreviewRow } from './PreviewRow.tsx';

interface Props {
  readonly cable: PreviewCable;
  readonly onShowInPdf: ShowInPdf | undefined;
}

export function CableRow({ cable, onShowInPdf }: Props) {
  const { t } = useTexts();
  return (
    <PreviewRow
      title={
        <ColoredName mark={<KnownColorDot color={cable.cableColor} />}>{cable.cableDesignation}</ColoredName>
      }
      badge={`${cable.rezizCount}F (${cable.tubeCount} Bd)`}
      place={`${cable.endALabel} → ${cable.endBLabel}`}
      action={<ShowInPdfButton source={cable} label={cable.cableDesignation} onShowInPdf={onShowInPdf} />}
    >
      {nameDuct(cable.ductSpecRaw, cable.cableColor)} · {t('projectImport.preview.designLength')}:{' '}
      {formatMetres(cable.designLengthMeters)}
      {cable.isConduitOnly && ` · ${t('projectImport.preview.conduitOnly')}`}
    </PreviewRow>
  );
}
