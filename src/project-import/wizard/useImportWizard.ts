import { useQueryClient } from '@tanstack/react-query';
import { useContext, useEffect, useReducer, useRef } from 'react';
import { useNavigate, useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { refreshQueryFamilies } from '../../core/api/refreshQueries.ts';
import { refreshTable } from '../../core/api/refreshTable.ts';
import {
  type ConnectionReview,
  type ImportAnswer,
  type ImportSession,
  isFullSession,
  type PopReview,
  type ReviewAction,
} from '../../core/contracts/projectImports.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { LeaveGuardContext } from '../../editing/LeaveGuardContext.ts';
import { makeApplyKey } from '../shared/makeApplyKey.ts';
import type { ImportFormat } from '../upload/checkImportFile.ts';
import type { Outcome } from './CorrectorContext.ts';
import { describeApproval } from './describeApproval.ts';
import {
  applyImport,
  approveImport,
  fetchImportDiff,
  fetchImportSession,
  submitPopReview,
  submitRecognitionReview,
  submitReviewAction,
  uploadExcelPreview,
  uploadPdfPreview,
} from './importClient.ts';
import type { ImportStep } from './importSteps.ts';
import { UnreadableFileError } from './UnreadableFileError.ts';
import { changeWizard, type ImportWrite, startWizard } from './wizardState.ts';

const START = '/projects/import';

export type ImportWizard = ReturnType<typeof useImportWizard>;

/** The import that the address names, and everything that can be done with it. */
export function useImportWizard() {
  const { sessionId } = useParams();
  const isOnline = useIsOnline();
  const navigate = useNavigate();
  const cache = useQueryClient();
  const { askBefore, unsavedChanges } = useContext(LeaveGuardContext);
  const [state, dispatch] = useReducer(changeWizard, sessionId, startWizard);
  const { open, uploaded } = state;
  if (open.sessionId !== sessionId) dispatch({ type: 'addressChanged', sessionId });
  const { visit, content } = open;
  const session = content && isFullSession(content) ? content : undefined;
  const analysis = content && !isFullSession(content) ? content : undefined;
  /** The visit whose write runs, known before the screen is drawn anew: a double click sends once. */
  const writingVisit = useRef<number>(undefined);

  const isToBeRead = sessionId !== undefined && content === undefined && isOnline;
  useEffect(() => {
    if (!isToBeRead) return;
    const reading = new AbortController();
    fetchImportSession(sessionId, reading.signal).then(
      (answer) => dispatch({ type: 'restored', visit, answer }),
      (error: unknown) => reading.signal.aborted || dispatch({ type: 'failed', visit, error }),
    );
    return () => reading.abort();
  }, [isToBeRead, sessionId, visit]);

  const uploadedId = uploaded?.sessionId;
  useEffect(() => {
    if (uploadedId !== undefined) void navigate(`${START}/${uploadedId}`, { replace: true });
  }, [uploadedId, navigate]);

  /** One at a time for an import. Tells whether the service did it. */
  async function write(
    kind: ImportWrite,
    send: () => Promise<void>,
    explain: (error: unknown) => Promise<void> = explainRefusal,
  ): Promise<boolean> {
    if (!isOnline || writingVisit.current === visit) return false;
    writingVisit.current = visit;
    dispatch({ type: 'writeBegun', visit, write: kind });
    try {
      await send();
      return true;
    } catch (error) {
      await explain(error);
      return false;
    } finally {
      if (writingVisit.current === visit) writingVisit.current = undefined;
      dispatch({ type: 'writeEnded', visit, write: kind });
      // Nobody waits for it, and it doesn't matter whether the import is still open.
      const changed = kind === 'apply' || kind === 'check' ? 'importedProject' : 'projectImport';
      void refreshQueryFamilies(cache, refreshTable[changed]);
    }
  }

  async function showFailure(error: unknown): Promise<void> {
    dispatch({ type: 'failed', visit, error });
  }

  /** What was decided on an outdated import, or got no answer, can be decided again on the import as it is now. */
  async function explainRefusal(error: unknown): Promise<void> {
    await showFailure(error);
    if (isSettled(error)) return;
    const answer = await readAgain();
    if (answer) dispatch({ type: 'updated', visit, answer });
  }

  /** The project may be there all the same. */
  async function explainFailedCreation(error: unknown): Promise<void> {
    if (error instanceof ApiError && error.status === 0) return dispatch({ type: 'applyUnanswered', visit });
    await showFailure(error);
    const answer = await readAgain();
    if (answer && isFullSession(answer)) dispatch({ type: 'applyChecked', visit, answer });
  }

  /** After a failure, which is what counts when this fails too. */
  async function readAgain(): Promise<ImportAnswer | undefined> {
    return sessionId === undefined ? undefined : fetchImportSession(sessionId).catch(() => undefined);
  }

  /** A correction of the workbook, or a check of one. The panel that sends it shows its failure. */
  async function correct<Answer>(send: () => Promise<Answer>): Promise<Outcome<Answer> | undefined> {
    let outcome: Outcome<Answer> | undefined;
    const note = async () => {
      outcome = { isDone: true, answer: await send() };
    };
    await write('correct', note, async (error) => {
      const answer = isSettled(error) ? undefined : await readAgain();
      if (answer) dispatch({ type: 'updated', visit, answer });
      outcome = { isDone: false, error, ...(answer && isFullSession(answer) && { session: answer }) };
    });
    return outcome;
  }

  function review(send: () => Promise<ImportAnswer>): Promise<boolean> {
    return write('review', async () => dispatch({ type: 'updated', visit, answer: await send() }));
  }

  function goTo(step: ImportStep) {
    if (!content && sessionId !== undefined) return void navigate(START, { replace: true });
    if (step === open.step) return;
    askBefore(() => {
      dispatch({ type: 'stepTaken', step });
      if (step === 'validation' && session && isOnline) void compareAnew(session);
    });
  }

  /** Without an answer the last comparison stays. */
  async function compareAnew({ sessionId: id, version }: ImportSession): Promise<void> {
    const diff = await fetchImportDiff(id).catch(() => undefined);
    if (diff) dispatch({ type: 'compared', visit, diff, version });
  }

  /** What was typed into a partial analysis goes with it. */
  function leaveAnalysis(change: () => void) {
    if (!analysis) return change();
    askBefore(() => {
      unsavedChanges.forget();
      change();
      void navigate(START, { replace: true });
    });
  }

  return {
    state,
    session,
    analysis,
    isOnline,
    goTo,
    dispatch,
    /** Reads the import once more, and goes to where its work goes on. */
    reopen: () => dispatch({ type: 'reopened' }),

    chooseFormat: (format: ImportFormat) => leaveAnalysis(() => dispatch({ type: 'formatChosen', format })),
    chooseFile: (file: File | undefined) => leaveAnalysis(() => dispatch({ type: 'fileChosen', file })),

    async upload() {
      const { selectedFile, format, isUploading } = state;
      if (!selectedFile || isUploading) return;
      const send = async () => {
        const answer = await (format === 'pdf' ? uploadPdfPreview : uploadExcelPreview)(selectedFile);
        dispatch({ type: 'uploaded', visit, answer });
      };
      await write('upload', send, async (error) => {
        if (error instanceof UnreadableFileError) dispatch({ type: 'fileChosen', file: undefined });
        await showFailure(error);
      });
    },

    async reviewConnection(decision: ConnectionReview) {
      if (!analysis) return false;
      const { reviewRevision: expectedRevision, modelHash: expectedHash } = analysis;
      return review(() =>
        submitRecognitionReview(analysis.sessionId, { expectedRevision, expectedHash }, decision),
      );
    },

    async reviewPop(decision: PopReview) {
      if (!content) return false;
      const reviewed = isFullSession(content)
        ? {
            expectedRevision: content.sourceMetadata.popReviewRevision ?? 0,
            expectedHash: content.normalizedModelHash,
          }
        : { expectedRevision: content.reviewRevision, expectedHash: content.modelHash };
      return review(() => submitPopReview(content.sessionId, reviewed, decision));
    },

    async reviewReading(action: ReviewAction) {
      if (!session) return false;
      const expectedReviewRevision = session.reviewSummary?.reviewRevision ?? 0;
      const expectedModelHash = session.normalizedModelHash;
      return review(() =>
        submitReviewAction(session.sessionId, { expectedReviewRevision, expectedModelHash, action }),
      );
    },

    corrector: { isBusy: open.running !== undefined, correct },
    takeCorrected: (answer: ImportSession) => dispatch({ type: 'updated', visit, answer }),

    async approve() {
      if (!session) return;
      await write('approve', async () => {
        const answer = await approveImport(session.sessionId, describeApproval(session, state));
        dispatch({ type: 'updated', visit, answer });
      });
    },

    async apply() {
      if (!session) return;
      // Kept through every repetition, so that the service creates one project.
      const key = open.applyKey ?? makeApplyKey(session.sessionId);
      const create = async () => {
        dispatch({ type: 'applyKeyMade', visit, key });
        dispatch({ type: 'applied', visit, result: await applyImport(session.sessionId, key) });
      };
      await write('apply', create, explainFailedCreation);
    },

    async checkStatus() {
      if (!session) return;
      const read = async () => {
        const answer = await fetchImportSession(session.sessionId);
        if (!isFullSession(answer)) throw new ApiError(409, 'IMPORT_REVIEW_REQUIRED');
        dispatch({ type: 'applyChecked', visit, answer });
      };
      await write('check', read, showFailure);
    },

    resumeDraft(id: string) {
      if (id === sessionId) askBefore(() => dispatch({ type: 'reopened' }));
      else void navigate(`${START}/${id}`);
    },

    /** After one was cancelled or deleted. */
    closeDraft(id: string) {
      if (id !== sessionId) return;
      // What was typed into it has gone with it.
      unsavedChanges.forget();
      void navigate(START, { replace: true });
    },

    startNew() {
      dispatch({ type: 'fileChosen', file: undefined });
      void navigate(START, { replace: true });
    },
  };
}

/** Whether the service refused it because of what was asked, so that the import is known as it is. */
function isSettled(error: unknown): boolean {
  return error instanceof ApiError && error.code !== 'REVIEW_REVISION_STALE' && !isAnswerLost(error);
}
