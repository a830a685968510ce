import { CloudUpload, Download, Loader } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { IntoView } from '../../core/ui/IntoView.tsx';
import { PathText } from '../../core/ui/PathText.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import { useSingleSave } from '../../editing/useSingleSave.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { downloadWorkbook } from './downloadWorkbook.ts';
import type { Period } from './periodChoice.ts';
import { type UploadOutcome, uploadReport } from './uploadReport.ts';

interface Props {
  readonly projectId: string;
  /** What the fields hold, whichever days are shown. */
  readonly period: Period;
  readonly canAsk: boolean;
}

/** Takes the report along as a workbook, or has it stored in the company's cloud. */
export function ReportExport({ projectId, period, canAsk }: Props) {
  const { t } = useTexts();
  const download = useSingleSave();
  const upload = useSingleSave();
  const [outcome, setOutcome] = useState<UploadOutcome>();

  function startUpload() {
    setOutcome(undefined);
    void upload.save(async () => setOutcome(await uploadReport(projectId, period)));
  }
  return (
    <>
      <RunButton
        isRunning={download.isPending}
        disabled={!canAsk}
        onClick={() => void download.save(() => downloadWorkbook(projectId, period))}
      >
        {download.isPending ? <Spinner /> : <Download size={20} aria-hidden />}
        {t(download.isPending ? 'loading' : 'periodReport.downloadExcel')}
      </RunButton>
      <RunButton isRunning={upload.isPending} disabled={!canAsk} onClick={startUpload}>
        {upload.isPending ? <Spinner /> : <CloudUpload size={20} aria-hidden />}
        {t(upload.isPending ? 'loading' : 'periodReport.cloudUploadBtn')}
      </RunButton>
      {download.error !== undefined && (
        <IntoView>
          <ErrorState error={download.error} />
        </IntoView>
      )}
      {outcome && <UploadLine outcome={outcome} />}
      {upload.error !== undefined && <UploadFailure error={upload.error} />}
    </>
  );
}

function UploadLine({ outcome }: { readonly outcome: UploadOutcome }) {
  const { t } = useTexts();
  if (outcome.type === 'stored') {
    return (
      <IntoView>
        <p role="status" className="done-note">
          <PathText text={t('periodReport.cloudUploadSuccess', { path: outcome.path })} />
        </p>
      </IntoView>
    );
  }
  if (outcome.type === 'failed') return <UploadFailure reason={outcome.reason} />;
  return (
    <UploadFailure>
      {t('periodReport.cloudNotConfigured')} <Link to="/cloud-storage">{t('cloudStorage.title')}</Link>
    </UploadFailure>
  );
}

interface FailureProps {
  readonly error?: unknown;
  readonly reason?: string | null;
  readonly children?: ReactNode;
}

function UploadFailure({ error, reason, children }: FailureProps) {
  const errorText = useErrorText();
  return (
    <IntoView>
      <p role="status" className="failure-note">
        {children ?? (reason || errorText(error))}
      </p>
    </IntoView>
  );
}

function Spinner() {
  return <Loader size={20} className="spinning" aria-hidden />;
}
