import type { PackageDrum } from '../../core/contracts/offlinePackage.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { listHeldDrums } from './drumStock.ts';

/** The drums that the device knows, shown while the server is unreachable. */
export function HeldStock() {
  const { t } = useTexts();
  const { ready, packages } = useOfflineData();
  return (
    <>
      <PageHeader title={t('materials.title')} />
      <p role="status" className="work-warning">
        {t('materials.offlineNotice')}
      </p>
      {ready ? <HeldDrums drums={listHeldDrums(packages)} /> : <LoadingState />}
    </>
  );
}

function HeldDrums({ drums }: { readonly drums: readonly PackageDrum[] }) {
  const { t } = useTexts();
  return (
    <>
      <h2>
        {t('materials.tabs.drums')} ({drums.length})
      </h2>
      {drums.length === 0 ? (
        <p>{t('materials.emptyDrums')}</p>
      ) : (
        <ul className="stock-drums">
          {drums.map(({ id, drumNumber, rezizCount, remainingMeters }) => (
            <li key={id} className="panel stock-held">
              <b>{drumNumber}</b>
              <span className="badge">{rezizCount}F</span>
              <b className="stock-metres">{formatMetres(remainingMeters)}</b>
            </li>
          ))}
        </ul>
      )}
    </>
  );
}
