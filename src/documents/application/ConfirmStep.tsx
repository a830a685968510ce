import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ApplicationApplyInput, ApplicationPreview } from '../../core/contracts/importApplication.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type ImportWork, WRITE_NAME } from './useImportWork.ts';

interface Props {
  readonly work: ImportWork;
  readonly preview: ApplicationPreview;
}

/** The last step before the import changes the project. */
export function ConfirmStep({ work, preview }: Props) {
  const { t } = useTexts();
  const { path, isAcknowledged, isWriting } = work;
  const { version, token, selectedCount: count } = preview;
  const write = useServerWrite('everything', { name: WRITE_NAME });
  const applying = serverWrite<ApplicationApplyInput>(
    'POST',
    joinPaths(path, apiPath`/apply`),
    { version, token, acknowledge: true },
    searchChange(work.shown, ({ application }) => application.status === 'APPLIED'),
    { timeoutMs: LONG_REQUEST_TIMEOUT_MS, versionOf: path },
  );
  return (
    <>
      <h2 className="read-out">{t('importApplication.steps.5')}</h2>
      <p>{t('importApplication.commitHint')}</p>
      <label className="check">
        <input
          type="checkbox"
          checked={isAcknowledged}
          onChange={({ target }) => work.acknowledge(target.checked)}
          {...ariaDisabledWhile(isWriting)}
        />
        <span>{t('importApplication.acknowledge', { count })}</span>
      </label>
      <ErrorAlert error={write.error} />
      <div className="actions">
        <GatedButton
          className="primary"
          isRunning={isWriting}
          disabledReason={isAcknowledged ? undefined : t('planning.confirmFirst')}
          onClick={() => write.mutate(applying, { onSuccess: () => work.goTo(6) })}
        >
          {t('importApplication.apply')}
        </GatedButton>
      </div>
    </>
  );
}
