import { useState } from 'react';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { AnalysisJob } from '../../core/contracts/recognition.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useLatest } from '../../core/ui/useLatest.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SavingBar } from '../SavingBar.tsx';
import { AnalysisRunSelect } from '../workspace/AnalysisRunSelect.tsx';
import { isJobActive, useAnalysisRun } from '../workspace/useAnalysisRun.ts';
import { ShownRun } from './ShownRun.tsx';
import { StartAnalysis } from './StartAnalysis.tsx';
import './recognition.css';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
}

/** Starts analyses of a document, and shows their results beside its pages. */
export default function RecognitionUI({ projectId, document }: Props) {
  const { t, locale } = useTexts();
  const [isEditing, setIsEditing] = useState(false);
  const isEditingNow = useLatest(isEditing);
  const [ocr, setOcr] = useState(true);
  const choice = useAnalysisRun(projectId, document.id, { isHeld: isEditing, accepts: () => true });
  const write = useServerWrite('recognition');
  const { query, runs, runId } = choice;
  const active = runs.find(isJobActive);

  const describe = ({ createdAt, state, algorithmVersion }: AnalysisJob) =>
    [formatDateTime(createdAt, locale), t(`recognition.states.${state}`), algorithmVersion].join(' · ');
  const controls = (
    <div className="analysis-bar">
      {runId && (
        <AnalysisRunSelect
          label={t('recognition.run')}
          choice={choice}
          describe={describe}
          isDisabled={isEditing}
        />
      )}
      {query.data && (
        <StartAnalysis
          projectId={projectId}
          document={document}
          write={write}
          disabledReason={
            isEditing ? t('documents.finishFirst') : active && t(`recognition.states.${active.state}`)
          }
          isFirst={!runId}
          ocr={ocr}
          onOcr={setOcr}
          onStarted={(started) => {
            // The user may have opened a form in the meantime, which belongs to the shown analysis.
            if (isEditingNow.current) return;
            choice.turnTo(1);
            choice.choose(started);
          }}
        />
      )}
    </div>
  );
  return (
    <>
      <SavingBar isSaving={write.isPending} />
      <ErrorAlert error={write.error} />
      <QueryState query={query} />
      {!runId && controls}
      {runId && (
        <ShownRun
          projectId={projectId}
          document={document}
          runId={runId}
          write={write}
          isEditing={isEditing}
          onEditing={setIsEditing}
          controls={controls}
        />
      )}
      <p className="soft">{t('recognition.noApply')}</p>
    </>
  );
}
