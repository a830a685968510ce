import type { PreviewReserve } from '../../core/contracts/importPreview.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { TubeName } from './TubeName.tsx';

interface Props {
  readonly reserve: PreviewReserve;
  /** Whether to show the note of an ordinary reserve, and a label for a reserve that the owner has confirmed. */
  readonly isDetailed?: boolean;
}

export function ReserveRow({ reserve, isDetailed = false }: Props) {
  const { t } = useTexts();
  const isConfirmed = reserve.reserveStatus === 'OWNER_CONFIRMED_RESERVE';
  const isNotSpliced = t('projectImport.spliceMap.splicingRequiredNo');
  const confirmed = [
    t('projectImport.spliceMap.referenceEvs', { evs: reserve.referenceEvsNumber ?? '—' }),
    t('projectImport.spliceMap.physicalEvsNone'),
    isNotSpliced,
  ].join(' · ');
  return (
    <li className={`import-reserve ${isConfirmed ? 'import-owner-reserve' : ''}`}>
      <span>
        <TubeName color={reserve.cableColor} cable={reserve.cableDesignation} tube={reserve.tube} /> —{' '}
        <span className="badge">{t('projectImport.spliceMap.reserveTag')}</span>
      </span>
      <span className="soft">
        {isConfirmed && isDetailed && <b>{t('projectImport.spliceMap.ownerConfirmedReserve')} </b>}
        {isConfirmed ? confirmed : (isDetailed && reserve.note) || isNotSpliced}
      </span>
    </li>
  );
}
