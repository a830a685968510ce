import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { formatPercent } from '../../core/display/formatPercent.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly stored: StoredPackage;
  readonly onOpen: () => void;
}

/** The device's copy of one project: a line with its name and state, which unfolds to show the details. */
export function PackageCard({ stored, onOpen }: Props) {
  const { t, locale } = useTexts();
  const { project, preparation, progress, revoked, issuedAt, objectCount, assignmentCount, bytes } = stored;
  const size = (bytes / 1024).toLocaleString(locale, { minimumFractionDigits: 1, maximumFractionDigits: 1 });
  const state = t(chooseStateText(stored, Date.now()));
  return (
    <CollapsibleSection
      className="package"
      title={
        <>
          <b>{revoked ? t('offlineField.revoked') : project.name}</b>
          <small>{state}</small>
        </>
      }
    >
      {preparation && (
        <p>{t('deviceOffline.loadedObjects', { loaded: objectCount, total: preparation.totalObjects })}</p>
      )}
      <p className="soft">
        {t('offlineField.packageInfo', { objects: objectCount, tasks: assignmentCount, size })}
      </p>
      <p className="soft">
        {formatDateTime(issuedAt, locale)} · {state}
      </p>
      <p className="soft">
        {t('offlineField.confirmedProgress')}: {formatPercent(progress.percent)}
        {!progress.planningComplete && ` · ${t('work.incomplete')}`}
      </p>
      <div className="actions">
        <button type="button" onClick={onOpen}>
          {t('offlineField.openPackage')}
        </button>
      </div>
    </CollapsibleSection>
  );
}

function chooseStateText({ revoked, expiresAt, preparation }: StoredPackage, now: number): TextKey {
  if (revoked) return 'offlineField.revoked';
  if (Date.parse(expiresAt) <= now) return 'offlineField.expired';
  return preparation?.complete ? 'offlineField.ready' : 'deviceOffline.partialData';
}
