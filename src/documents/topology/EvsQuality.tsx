import type { AnalysisTopology } from '../../core/contracts/recognition.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly quality: NonNullable<AnalysisTopology['quality']>;
}

/**
 * Compares the EVS numbers that the analysis has found with the reference data, and counts unconfirmed links to
 * EVS.
 */
export function EvsQuality({ quality }: Props) {
  const { t, tFirst } = useTexts();
  const { evsNumbers, evsCableReferences } = quality;
  const { status, ...counts } = evsNumbers;
  return (
    <section className="panel">
      <b>
        {t('reference.uniqueEvsMetric')}: {tFirst([`reference.states.${status}`]) ?? status}
      </b>
      <p>{t('topology.evsNumbers', counts)}</p>
      <p>{t('topology.evsEnds', evsCableReferences)}</p>
      <p className="soft">{t('topology.noInventedPositions')}</p>
    </section>
  );
}
