/*
 * Offers two actions for the period in the fields: saving the workbook on the device and uploading
 * the report to cloud storage. Each has its own pending state and error, so one can run or fail
 * without changing the other's display. An upload can fail in two ways: the request itself is
 * rejected, or it is answered with an ended job that did not succeed. Both end in UploadFailure,
 * but they reach it through UploadError and UploadLine.
 */
import { CloudUpload, Download, Loader } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import { CloudJobAnswer, type EndedUpload, hasSucceeded } from '../../core/contracts/cloudStorage.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { PathText } from '../../core/ui/PathText.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { ScrollIntoView } from '../../core/ui/ScrollIntoView.tsx';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useSingleSave } from '../../editing/writing/useSingleSave.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { downloadWorkbook } from './downloadWorkbook.ts';
import type { Period } from './periodChoice.ts';
import { uploadReport } from './uploadReport.ts';

interface Props {
  readonly projectId: string;
  /** The period in the fields. The shown report may have another one. */
  readonly period: Period;
  readonly canAsk: boolean;
}

/** Downloads the report as a workbook, or has the server store it in the company's cloud. */
export function ReportExport({ projectId, period, canAsk }: Props) {
  const { t } = useTexts();
  const download = useSingleSave();
  const upload = useServerWrite('cloud');
  // The job from the latest answer, or undefined before the first one and while a new upload runs.
  // Having ended doesn't mean that it succeeded; UploadLine checks that.
  const [job, setJob] = useState<EndedUpload>();

  function startUpload() {
    // Removes the previous result first. Otherwise an old success would stay next to the spinner,
    // or next to the error if the new request fails.
    setJob(undefined);
    upload.mutate(uploadReport(projectId, period), {
      // The answer is read through its contract before the job is stored.
      onSuccess: (answer) => setJob(readAnswer(CloudJobAnswer, answer).job),
    });
  }
  return (
    <>
      <RunButton
        isRunning={download.isPending}
        disabled={!canAsk}
        title={t('periodReport.downloadExcel')}
        onClick={() => void download.save(() => downloadWorkbook(projectId, period))}
      >
        {download.isPending ? <Spinner /> : <Download size={20} aria-hidden />}
        <span>{t(download.isPending ? 'loading' : 'periodReport.downloadExcel')}</span>
      </RunButton>
      <RunButton
        isRunning={upload.isPending}
        disabled={!canAsk}
        title={t('periodReport.cloudUploadBtn')}
        onClick={startUpload}
      >
        {upload.isPending ? <Spinner /> : <CloudUpload size={20} aria-hidden />}
        <span>{t(upload.isPending ? 'loading' : 'periodReport.cloudUploadBtn')}</span>
      </RunButton>
      {download.error !== undefined && (
        <ScrollIntoView>
          <ErrorState error={download.error} />
        </ScrollIntoView>
      )}
      {job && <UploadLine job={job} />}
      {upload.error && <UploadError error={upload.error} />}
    </>
  );
}

function UploadLine({ job }: { readonly job: EndedUpload }) {
  const { t } = useTexts();
  // `lastError` may be null, in which case UploadFailure falls back to a general error text.
  if (!hasSucceeded(job)) return <UploadFailure reason={job.lastError} />;
  return (
    <ScrollIntoView>
      <p role="status" className="done-note">
        <PathText text={t('periodReport.cloudUploadSuccess', { path: job.remotePath })} />
      </p>
    </ScrollIntoView>
  );
}

function UploadError({ error }: { readonly error: Error }) {
  const { t } = useTexts();
  // The `instanceof` check has to come first, since a plain Error has no `code`. This one code
  // gets a link to the page where the storage is set up; other errors show their usual text.
  const isUnconfigured = error instanceof ApiError && error.code === 'CLOUD_PROVIDER_NOT_CONFIGURED';
  if (!isUnconfigured) return <UploadFailure error={error} />;
  return (
    <UploadFailure>
      {t('periodReport.cloudNotConfigured')} <Link to="/cloud-storage">{t('cloudStorage.title')}</Link>
    </UploadFailure>
  );
}

/**
 * Callers pass one of the three, depending on what they know about the failure.
 */
interface FailureProps {
  readonly error?: unknown;
  readonly reason?: string | null;
  readonly children?: ReactNode;
}

/**
 * Children win over `reason`, and `reason` wins over `error`. The `||` matters: an empty reason
 * also falls through to the error text, where `??` would leave the note blank.
 */
function UploadFailure({ error, reason, children }: FailureProps) {
  const errorText = useErrorText();
  return (
    <ScrollIntoView>
      <p role="status" className="failure-note">
        {children ?? (reason || errorText(error))}
      </p>
    </ScrollIntoView>
  );
}

/**
 * Hidden from screen readers, because the button shows the loading text beside it.
 */
function Spinner() {
  return <Loader size={20} className="spinning" aria-hidden />;
}
