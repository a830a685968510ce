import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchRowIn } from '../../core/api/findWritten.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { ApplicationStarted, type ApplicationStartInput } from '../../core/contracts/importApplication.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { documentPath } from '../documentPaths.ts';
import { useAnalysisRun } from '../workspace/useAnalysisRun.ts';
import { historyQuery } from './ApplicationHistory.tsx';
import type { ImportWork } from './useImportWork.ts';

interface Props {
  readonly work: ImportWork;
  readonly document: ProjectDocument;
}

/** Creates an import from the results of an analysis. */
export function PrepareStep({ work, document }: Props) {
  const { t, locale } = useTexts();
  const { projectId, isWriting } = work;
  const [runId, setRunId] = useState('');
  const { query, runs, page, turnTo } = useAnalysisRun(projectId, document.id, { isHeld: false });
  const write = useServerWrite('importApplication');

  function prepare() {
    const path = joinPaths(documentPath(projectId, document.id), apiPath`/import-applications`);
    const search = searchRowIn(historyQuery(projectId, document.id, 1), ({ jobId }) => jobId === runId);
    write.mutate(
      serverWrite<ApplicationStartInput>('POST', path, { jobId: runId }, search, {
        timeoutMs: LONG_REQUEST_TIMEOUT_MS,
      }),
      {
        onSuccess: (answer) => work.open(readAnswer(ApplicationStarted, answer).id),
      },
    );
  }

  function missingStep() {
    if (!document.isCurrent) return t('documents.newestOnly');
    if (runId !== '') return undefined;
    return t(query.data && runs.length === 0 ? 'documents.analyzeFirst' : 'planning.chooseFirst');
  }

  return (
    <div className="stack">
      <PagedSelect
        label={t('reference.selectAnalysis')}
        noneLabel={t('topology.choose')}
        query={{ ...query, data: query.data && { ...query.data, items: runs } }}
        page={page}
        onPage={turnTo}
        value={runId}
        onChange={setRunId}
        describe={({ algorithmVersion, createdAt }) =>
          `${algorithmVersion} · ${formatDateTime(createdAt, locale)}`
        }
        isDisabled={isWriting}
      />
      <ErrorAlert error={write.error} />
      <div className="actions">
        <GatedButton
          className="primary"
          isRunning={isWriting}
          disabledReason={missingStep()}
          onClick={prepare}
        >
          {t('importApplication.prepare')}
        </GatedButton>
      </div>
    </div>
  );
}
