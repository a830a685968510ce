import { useContext, useEffect, useReducer, useRef } from 'react';
import { useNavigate, useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import {
  type ConnectionReview,
  type ImportAnswer,
  type ImportSession,
  isFullSession,
  type PopReview,
  type ReviewAction,
} from '../../core/contracts/projectImports.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { makeApplyKey } from '../shared/makeApplyKey.ts';
import type { ImportFormat } from '../upload/checkImportFile.ts';
import type { Corrector } from './CorrectorContext.ts';
import { describeApproval } from './describeApproval.ts';
import {
  applyImport,
  approveImport,
  fetchImportDiff,
  fetchImportSession,
  type ReviewedState,
  submitPopReview,
  submitRecognitionReview,
  submitReviewAction,
  uploadExcelPreview,
  uploadPdfPreview,
} from './importClient.ts';
import { type ImportStep, isClosed } from './importSteps.ts';
import { isCreationOpen } from './isCreationOpen.ts';
import { UnreadableFileError } from './UnreadableFileError.ts';
import { type Describe, useImportWrites } from './useImportWrites.ts';
import { changeWizard, startWizard } from './wizardState.ts';

const START = '/projects/import';

export type ImportWizard = ReturnType<typeof useImportWizard>;

/** Provides the import that the address names, and all actions on it. */
export function useImportWizard() {
  const { sessionId } = useParams();
  const isOnline = useIsOnline();
  const navigate = useNavigate();
  const { askBefore, unsavedChanges } = useContext(LeaveGuardContext);
  const [state, dispatch] = useReducer(changeWizard, sessionId, startWizard);
  const { open, uploaded } = state;
  if (open.sessionId !== sessionId) dispatch({ type: 'addressChanged', sessionId });
  const { visit, content } = open;
  const session = content && isFullSession(content) ? content : undefined;
  const analysis = content && !isFullSession(content) ? content : undefined;
  const isBusy = open.running !== undefined;
  const { run, write } = useImportWrites({ sessionId, visit, isOnline, dispatch });
  const uploading = useRef<AbortController>(undefined);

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

  const showFailure = (error: unknown) => dispatch({ type: 'failed', visit, error });
  const show = (answer: ImportAnswer) => dispatch({ type: 'updated', visit, answer });

  /** Corrects the workbook, or only checks a correction. The panel that sends the request shows its error. */
  const correct: Corrector['correct'] = (describe, ending) =>
    write('correct', (now) => describe(now && isFullSession(now) ? now : undefined), ending);

  function review(describe: Describe<ImportAnswer>, onDone = () => {}) {
    const take = (answer: ImportAnswer) => {
      show(answer);
      onDone();
    };
    void write('review', describe, { onDone: take, onFailed: showFailure });
  }

  function goTo(step: ImportStep) {
    if (!content && sessionId !== undefined) return void navigate(START, { replace: true });
    if (step === open.step) return;
    askBefore(() => {
      dispatch({ type: 'stepTaken', step });
      if (step === 'validation' && session && isOnline) void compareAnew(session);
    });
  }

  /** If the request fails, the last comparison stays. */
  async function compareAnew({ sessionId: id, version }: ImportSession): Promise<void> {
    const diff = await fetchImportDiff(id).catch(() => undefined);
    if (diff) dispatch({ type: 'compared', visit, diff, version });
  }

  /** Discards the input in a partial analysis and closes it, after the user has agreed. */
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
    /** Fetches the import again, and opens the step in which the user continues. */
    reopen: () => dispatch({ type: 'reopened' }),

    chooseFormat: (format: ImportFormat) => leaveAnalysis(() => dispatch({ type: 'formatChosen', format })),
    chooseFile: (file: File | undefined) => leaveAnalysis(() => dispatch({ type: 'fileChosen', file })),

    upload() {
      const { selectedFile, format, isUploading } = state;
      if (!selectedFile || isUploading) return;
      const send = format === 'pdf' ? uploadPdfPreview : uploadExcelPreview;
      uploading.current = new AbortController();
      const { signal } = uploading.current;
      void write('upload', () => send(selectedFile, signal), {
        onDone: (answer) => dispatch({ type: 'uploaded', visit, answer, file: selectedFile }),
        onFailed(error) {
          if (signal.aborted) return;
          if (error instanceof UnreadableFileError) dispatch({ type: 'fileChosen', file: undefined });
          showFailure(error);
        },
      });
    },

    /** The file stays selected. */
    cancelUpload: () => uploading.current?.abort(),

    reviewConnection(decision: ConnectionReview, onDone?: () => void) {
      if (!analysis) return;
      review((now = analysis) => submitRecognitionReview(now.sessionId, stateOf(now), decision), onDone);
    },

    reviewPop(decision: PopReview, onDone?: () => void) {
      if (!content) return;
      review((now = content) => submitPopReview(now.sessionId, stateOf(now), decision), onDone);
    },

    reviewReading(action: ReviewAction, onDone?: () => void) {
      if (!session) return;
      review((now) => {
        const {
          sessionId: id,
          reviewSummary,
          normalizedModelHash,
        } = now && isFullSession(now) ? now : session;
        const expectedReviewRevision = reviewSummary?.reviewRevision ?? 0;
        const state = { expectedReviewRevision, expectedModelHash: normalizedModelHash };
        return submitReviewAction(id, { ...state, action });
      }, onDone);
    },

    corrector: { isBusy, canCorrect: !isBusy && session !== undefined && !isClosed(session), correct },
    takeCorrected: show,

    approve() {
      if (!session) return;
      // Built before sending, so that the approval covers what the user saw and no later change.
      const input = describeApproval(session, state);
      void write('approve', () => approveImport(session.sessionId, input), {
        onDone: (answer) => dispatch({ type: 'approved', visit, answer, name: input.projectName }),
        onFailed: showFailure,
      });
    },

    apply() {
      if (!session) return;
      // All attempts use the same key, so that the service creates only one project.
      const describe = () => {
        const key = open.applyKey ?? makeApplyKey(session.sessionId);
        dispatch({ type: 'applyKeyMade', visit, key });
        return applyImport(session.sessionId, key);
      };
      let isInDoubt = false;
      void write('apply', describe, {
        onDone: (result) => dispatch({ type: 'applied', visit, result }),
        onFailed(error) {
          if (!isCreationOpen(error)) return showFailure(error);
          // Only reported once per attempt, since the user may have checked the status in the meantime.
          if (!isInDoubt) dispatch({ type: 'applyUnanswered', visit });
          isInDoubt = true;
        },
      });
    },

    checkStatus() {
      if (!session) return;
      void run('check', async () => {
        try {
          const answer = await fetchImportSession(session.sessionId);
          if (!isFullSession(answer)) throw new ApiError(409, 'IMPORT_REVIEW_REQUIRED');
          dispatch({ type: 'applyChecked', visit, answer });
        } catch (error) {
          showFailure(error);
        }
        return undefined;
      });
    },

    resumeDraft(id: string) {
      if (id === sessionId) askBefore(() => dispatch({ type: 'reopened' }));
      else void navigate(`${START}/${id}`);
    },

    /** Leaves the import if it is the one that was just cancelled or deleted. */
    closeDraft(id: string) {
      if (id !== sessionId) return;
      // The unsaved input belonged to that import.
      unsavedChanges.forget();
      void navigate(START, { replace: true });
    },

    startNew() {
      dispatch({ type: 'fileChosen', file: undefined });
      void navigate(START, { replace: true });
    },
  };
}

/** Returns the state on which POP reviews and all decisions about a partial analysis are based. */
function stateOf(now: ImportAnswer): ReviewedState {
  if (!isFullSession(now)) return { expectedRevision: now.reviewRevision, expectedHash: now.modelHash };
  const { sourceMetadata, normalizedModelHash: expectedHash } = now;
  return { expectedRevision: sourceMetadata.popReviewRevision ?? 0, expectedHash };
}
