import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { type EmptyInput, serverWrite } from '../../core/api/serverWrite.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { AnalysisJob } from '../../core/contracts/recognition.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import type { ServerWriting } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { analysisPath, analysisQuery } from '../workspace/analysisPath.ts';
import { isJobActive } from '../workspace/useAnalysisRun.ts';
import { nameReason } from './nameReason.ts';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly run: AnalysisJob;
  readonly write: ServerWriting;
  /** The controls for choosing or starting another analysis. Collapsed if this one has results. */
  readonly children: ReactNode;
}

type Summary = NonNullable<AnalysisJob['summary']>;

const MOST_WARNINGS = 50;
const problems = ['CABLE_END_UNKNOWN', 'KVZ_WITHOUT_CABLE', 'MUFFE_WITHOUT_CONTEXT'] as const;

/** Whether any count is above zero. A list of zeros isn't shown. */
function hasCounts(counts: Summary['counts']): counts is NonNullable<Summary['counts']> {
  return Object.values(counts ?? {}).some((count) => count > 0);
}

/** Shows the progress of an analysis or its outcome. */
export function RunStatus({ projectId, document, run, write, children }: Props) {
  const { t, tFirst } = useTexts();
  const { state, stage, progress, processedPages, errorCode, cancelRequested, summary } = run;
  const counts = t('recognition.counts', {
    objects: run.objectCount,
    conflicts: run.conflictCount,
    review: run.reviewCount,
  });
  const isUnknown = summary?.compatibility?.status === 'UNSUPPORTED';

  function cancel() {
    const path = joinPaths(analysisPath(projectId, run.id), apiPath`/cancel`);
    // If the analysis has ended in the meantime, there is nothing left to cancel.
    const search = searchChange(
      analysisQuery(projectId, run.id),
      (now) => now.cancelRequested || !isJobActive(now),
    );
    write.mutate(serverWrite<EmptyInput>('POST', path, {}, search));
  }

  if (isJobActive(run)) {
    const stageLabel = tFirst([`recognition.stages.${stage}`]) ?? t('recognition.title');
    return (
      <>
        {children}
        <section className="panel" role="status">
          <ProgressBar value={progress} label={`${stageLabel} · ${processedPages} / ${document.pageCount}`} />
          <div className="actions">
            <RunButton isRunning={cancelRequested || write.isPending} onClick={cancel}>
              {t(cancelRequested ? 'recognition.cancelling' : 'recognition.cancel')}
            </RunButton>
          </div>
        </section>
      </>
    );
  }
  const label = t(`recognition.states.${state}`);
  const results = summary && <RunSummary projectId={projectId} documentId={document.id} summary={summary} />;
  if (state === 'FAILED' || state === 'CANCELLED') {
    return (
      <>
        {children}
        <p className="work-warning">
          {errorCode ? (tFirst([`errors.${errorCode}`]) ?? t('recognition.failed')) : label}
        </p>
        {results}
      </>
    );
  }
  return (
    <CollapsibleSection key={run.id} title={`${label} · ${counts}`} open={isUnknown}>
      {children}
      {results}
    </CollapsibleSection>
  );
}

interface SummaryProps {
  readonly projectId: string;
  readonly documentId: string;
  readonly summary: Summary;
}

function RunSummary({ projectId, documentId, summary }: SummaryProps) {
  const { t, tFirst } = useTexts();
  const { compatibility, topologyCounts, counts } = summary;
  const warnings = summary.warnings ?? [];
  const page = `/projects/${projectId}/documents/${documentId}`;
  return (
    <div className="run-summary">
      {compatibility && (
        <section className="stack">
          <h2>{t('standardRecognition.title')}</h2>
          <p>
            <b>{t(`standardRecognition.status.${compatibility.status}`)}</b>
          </p>
          <p>
            {t(
              compatibility.status === 'SUPPORTED'
                ? 'standardRecognition.supportedHint'
                : 'standardRecognition.manualHint',
            )}
          </p>
          {compatibility.missing.map((code) => (
            <p key={code}>{tFirst([`standardRecognition.missing.${code}`]) ?? nameReason(code)}</p>
          ))}
          <Link className="button" to={`${page}?tab=draft`}>
            {t('standardRecognition.manualImport')}
          </Link>
          <small className="soft">
            {t('standardRecognition.handler')}: {compatibility.handlerId} · {compatibility.handlerVersion}
          </small>
        </section>
      )}
      {hasCounts(topologyCounts) && (
        <section className="stack">
          <h2>{t('standardRecognition.evidence')}</h2>
          <FactList
            facts={Object.entries(topologyCounts).map(([name, count]) => [
              tFirst([`standardRecognition.counts.${name}`]) ?? name,
              count,
            ])}
          />
          <div className="actions">
            {problems.map((problem) => (
              <Link key={problem} className="button" to={`${page}?tab=topology&reviewProblem=${problem}`}>
                {t(`standardRecognition.problems.${problem}`)}
              </Link>
            ))}
          </div>
        </section>
      )}
      {hasCounts(counts) && (
        <section className="stack">
          <h2>{t('recognition.entries')}</h2>
          <FactList
            facts={Object.entries(counts).map(([kind, count]) => [
              tFirst([`editing.objects.${kind}`]) ?? kind,
              count,
            ])}
          />
        </section>
      )}
      {warnings.length > 0 && (
        <section className="stack">
          <h2>{t('recognition.warnings')}</h2>
          <ul>
            {warnings.slice(0, MOST_WARNINGS).map((warning, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes, and may repeat a warning
              <li key={index}>{describeWarning(warning)}</li>
            ))}
          </ul>
        </section>
      )}
    </div>
  );

  function describeWarning(warning: NonNullable<Summary['warnings']>[number]): string {
    if (typeof warning === 'string') return nameReason(warning);
    const { pageNumber, code } = warning;
    return pageNumber
      ? `${t('documents.pageNumber', { page: pageNumber })} · ${nameReason(code)}`
      : nameReason(code);
  }
}
