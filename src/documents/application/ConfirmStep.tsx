import { type ApiPath, apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type ServerWrite, sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  ApplicationApplied,
  type ApplicationApplyInput,
  type ApplicationPreview,
} from '../../core/contracts/importApplication.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isApplicable } from './importSteps.ts';
import { type ImportWork, WRITE_NAME } from './useImportWork.ts';

interface Props {
  readonly work: ImportWork;
  readonly preview: ApplicationPreview;
}

/** The last look before the import changes the project. */
export function ConfirmStep({ work, preview }: Props) {
  const { t } = useTexts();
  const { path, isAcknowledged, isWriting } = work;
  const { version, token, selectedCount: count } = preview;
  const write = useServerWrite('everything', { name: WRITE_NAME, send: (sent) => apply(sent, path) });
  const applying = serverWrite<ApplicationApplyInput>('POST', joinPaths(path, apiPath`/apply`), {
    version,
    token,
    acknowledge: true,
  });
  return (
    <>
      <h2 className="read-out">{t('importApplication.steps.5')}</h2>
      <p>{t('importApplication.commitHint')}</p>
      <label className="check">
        <input
          type="checkbox"
          checked={isAcknowledged}
          disabled={isWriting}
          onChange={({ target }) => work.acknowledge(target.checked)}
        />
        <span>{t('importApplication.acknowledge', { count })}</span>
      </label>
      <ErrorAlert error={write.error} />
      <button
        type="button"
        className="primary"
        disabled={isWriting || !isAcknowledged || !isApplicable(preview)}
        onClick={() => write.mutate(applying, { onSuccess: () => work.goTo(6) })}
      >
        {t('importApplication.apply')}
      </button>
    </>
  );
}

/** An import is applied once: where the answer to that got lost, every further attempt is refused. */
async function apply(write: ServerWrite, path: ApiPath): Promise<unknown> {
  try {
    return await sendWrite(write);
  } catch (error) {
    const pagePath = withQuery(path, { page: 1, status: 'ALL', section: 'ALL' });
    const now = ApplicationApplied.safeParse(await apiFetch(pagePath).catch(() => undefined));
    if (now.data?.application.status === 'APPLIED') return now.data;
    throw error;
  }
}
