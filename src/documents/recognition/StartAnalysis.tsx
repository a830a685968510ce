import { ScanText } from 'lucide-react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchRowIn } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { type AnalysisInput, AnalysisStarted } from '../../core/contracts/recognition.ts';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import type { ServerWriting } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { documentPath } from '../documentPaths.ts';
import { analysesQuery } from '../workspace/useAnalysisRun.ts';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly write: ServerWriting;
  readonly disabledReason: string | undefined;
  /** Whether the document hasn't been analysed yet. The button is then the main one. */
  readonly isFirst: boolean;
  /** Whether the server also reads text from images. */
  readonly ocr: boolean;
  readonly onOcr: (ocr: boolean) => void;
  /** Called with the id of the new analysis, unless its start had seemed to fail before. */
  readonly onStarted: (runId: string) => void;
}

/** Starts an analysis of the document on the server. */
export function StartAnalysis(props: Props) {
  const { projectId, document, write, disabledReason, isFirst, ocr, onOcr, onStarted } = props;
  const { t } = useTexts();

  function start() {
    const { version } = document;
    const versionOf = documentPath(projectId, document.id);
    const path = joinPaths(versionOf, apiPath`/analyses`);
    // After a lost answer, any new analysis is the one that was started here, since only one can run per document.
    const search = searchRowIn(analysesQuery(projectId, document.id, 1), () => true);
    // An analysis doesn't change the document's version.
    const options = { versionOf, readVersion: () => version };
    write.mutate(serverWrite<AnalysisInput>('POST', path, { version, ocr }, search, options), {
      onSuccess: (answer, isLate) => isLate || onStarted(readAnswer(AnalysisStarted, answer).id),
    });
  }

  return (
    <div className="start-analysis">
      <label className="check">
        <input type="checkbox" checked={ocr} onChange={({ target }) => onOcr(target.checked)} />
        <span>{t('recognition.ocr')}</span>
      </label>
      <GatedButton
        className={isFirst ? 'primary' : undefined}
        isRunning={write.isPending}
        disabledReason={disabledReason}
        onClick={start}
      >
        <ScanText size={20} aria-hidden />
        {t('recognition.start')}
      </GatedButton>
    </div>
  );
}
