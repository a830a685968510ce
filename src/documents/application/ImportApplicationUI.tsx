import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { ImportApplication } from '../../core/contracts/importApplication.ts';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { StepStart } from '../../core/ui/StepStart.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { DocumentWorkspace } from '../workspace/DocumentWorkspace.tsx';
import { type DocumentFocus, useDocumentFocus } from '../workspace/useDocumentFocus.ts';
import { ApplicationHistory } from './ApplicationHistory.tsx';
import { ConfirmStep } from './ConfirmStep.tsx';
import { ImportResult } from './ImportResult.tsx';
import { ImportSteps } from './ImportSteps.tsx';
import { PrepareStep } from './PrepareStep.tsx';
import { PreviewStep } from './PreviewStep.tsx';
import { ReviewStep } from './ReviewStep.tsx';
import { type ImportWork, useImportWork } from './useImportWork.ts';
import './application.css';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
}

/**
 * Imports what an analysis has found in a document. The project doesn't change until the user confirms the preview.
 */
export default function ImportApplicationUI({ projectId, document }: Props) {
  const { t } = useTexts();
  const work = useImportWork(projectId);
  const focus = useDocumentFocus();
  const { applicationId, data, step } = work;
  return (
    <section className="import-application">
      <h2 className="read-out">{t('importApplication.title')}</h2>
      {step === 1 && <p className="soft">{t('importApplication.intro')}</p>}
      <ImportSteps work={work} />
      <StepStart name={t(`importApplication.steps.${step}`)} />
      {(data || work.isWriting) && (
        <div className="import-state">
          {data && <ImportSummary data={data} />}
          {work.isWriting && <LoadingIndicator />}
        </div>
      )}
      {data?.stale && data.application.status === 'DRAFT' && (
        <p role="alert">{t('importApplication.errors.IMPORT_SOURCE_STALE')}</p>
      )}
      {applicationId !== undefined && <QueryState query={work.query} />}
      {step === 1 && <PrepareStep work={work} document={document} />}
      {data && step >= 2 && step <= 5 && (
        <DocumentWorkspace
          projectId={projectId}
          document={document}
          focus={focus}
          resultsLabel={t('importApplication.results')}
          part={step}
        >
          <DirtyFlagContext value={work.reportForm}>
            <div className="import-results">
              <StepContent work={work} data={data} focus={focus} />
            </div>
          </DirtyFlagContext>
        </DocumentWorkspace>
      )}
      {data && <ImportResult projectId={projectId} application={data.application} />}
      <ApplicationHistory work={work} document={document} />
    </section>
  );
}

function ImportSummary({ data }: { readonly data: ImportApplication }) {
  const { t } = useTexts();
  const { application, selectedCount: selected, blocked } = data;
  const { version, status } = application;
  return (
    <p className="soft">
      {t('importApplication.summary', { version, selected, blocked })} ·{' '}
      {t(`importApplication.states.${status}`)}
    </p>
  );
}

interface StepProps {
  readonly work: ImportWork;
  readonly data: ImportApplication;
  readonly focus: DocumentFocus;
}

function StepContent({ work, data, focus }: StepProps) {
  const { step, preview } = work;
  if (step === 2 || step === 3) return <ReviewStep key={step} work={work} data={data} focus={focus} />;
  if (!preview) return null;
  if (step === 4) return <PreviewStep work={work} preview={preview} focus={focus} />;
  return <ConfirmStep work={work} preview={preview} />;
}
