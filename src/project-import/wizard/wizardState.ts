import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import type { ImportIssue, TargetPlanStatus } from '../../core/contracts/importModel.ts';
import {
  type ApplyResult,
  type ImportAnswer,
  type ImportDiff,
  type ImportSession,
  isFullSession,
} from '../../core/contracts/projectImports.ts';
import type { SeparateCopy } from '../finish/isSeparateCopyValid.ts';
import type { PdfFocusTarget } from '../pdf/PdfFocusTarget.ts';
import type { ImportFormat } from '../upload/checkImportFile.ts';
import { type ImportStep, isPdfSession, stepAfterUpload, stepToResume } from './importSteps.ts';

/** The kinds of writes to an import. Only one of them runs at a time. */
export type ImportWrite = 'upload' | 'review' | 'correct' | 'approve' | 'apply' | 'check';

/** The state that belongs to one import and is discarded with it. */
export interface OpenImport {
  /** The id in the address. Undefined while no file has been uploaded. */
  readonly sessionId: string | undefined;
  /** Incremented each time an import is opened. Answers to requests of an earlier visit are ignored. */
  readonly visit: number;
  /** Undefined until the import has been read. */
  readonly content: ImportAnswer | undefined;
  readonly step: ImportStep;
  readonly running: ImportWrite | undefined;
  readonly error: unknown;
  readonly warningsAcknowledged: boolean;
  readonly separateCopy: SeparateCopy;
  /** The separate name that the last approval has sent. The service's answers may not contain it. */
  readonly approvedName: string | undefined;
  readonly applyKey: string | undefined;
  readonly applyResult: ApplyResult | undefined;
  /** Whether the request to create the project got no answer. */
  readonly isApplyInDoubt: boolean;
  readonly pdfFocus: PdfFocusTarget | undefined;
}

export interface WizardState {
  readonly format: ImportFormat;
  readonly selectedFile: File | undefined;
  readonly targetPlanStatus: TargetPlanStatus;
  /** Whether an upload is in flight, even if another import is open by now. */
  readonly isUploading: boolean;
  /** The answer to the last upload, until the address names the new import. */
  readonly uploaded: ImportAnswer | undefined;
  readonly open: OpenImport;
}

/** An action caused by a request names the visit in which the request was sent. */
export type WizardAction =
  | { readonly type: 'addressChanged'; readonly sessionId: string | undefined }
  | { readonly type: 'reopened' }
  | { readonly type: 'formatChosen'; readonly format: ImportFormat }
  | { readonly type: 'fileChosen'; readonly file: File | undefined }
  | { readonly type: 'planStatusChosen'; readonly status: TargetPlanStatus }
  | { readonly type: 'stepTaken'; readonly step: ImportStep }
  | { readonly type: 'warningsAcknowledged'; readonly isAcknowledged: boolean }
  | { readonly type: 'copyChanged'; readonly separateCopy: Partial<SeparateCopy> }
  | { readonly type: 'pdfShown'; readonly target: PdfFocusTarget | undefined }
  | (Answer & { readonly visit: number });

type Answer =
  | { readonly type: 'writeBegun'; readonly write: ImportWrite }
  | { readonly type: 'writeEnded'; readonly write: ImportWrite }
  | { readonly type: 'failed'; readonly error: unknown }
  /** A write that had seemingly failed turned out to have been stored. */
  | { readonly type: 'foundDone' }
  | { readonly type: 'uploaded'; readonly answer: ImportAnswer; readonly file: File | undefined }
  | { readonly type: 'restored'; readonly answer: ImportAnswer }
  /** The current import, from any other request. */
  | { readonly type: 'updated'; readonly answer: ImportAnswer }
  | { readonly type: 'approved'; readonly answer: ImportSession; readonly name: string | undefined }
  | { readonly type: 'compared'; readonly diff: ImportDiff; readonly version: number }
  | { readonly type: 'applyKeyMade'; readonly key: string }
  | { readonly type: 'applied'; readonly result: ApplyResult }
  | { readonly type: 'applyUnanswered' }
  /** The import as it was read to find out whether the project has been created. */
  | { readonly type: 'applyChecked'; readonly answer: ImportSession };

export function startWizard(sessionId: string | undefined): WizardState {
  return {
    format: 'excel',
    selectedFile: undefined,
    targetPlanStatus: 'APPROVED',
    isUploading: false,
    uploaded: undefined,
    open: openImport(sessionId, 0),
  };
}

function openImport(sessionId: string | undefined, visit: number): OpenImport {
  return {
    sessionId,
    visit,
    content: undefined,
    step: sessionId === undefined ? 'upload' : 'preview',
    running: undefined,
    error: undefined,
    warningsAcknowledged: false,
    separateCopy: { isChosen: false, name: '' },
    approvedName: undefined,
    applyKey: undefined,
    applyResult: undefined,
    isApplyInDoubt: false,
    pdfFocus: undefined,
  };
}

export function changeWizard(state: WizardState, action: WizardAction): WizardState {
  const { open } = state;
  if ('visit' in action) return takeAnswer(state, action);
  switch (action.type) {
    case 'addressChanged':
      return goToAddress(state, action.sessionId);
    case 'reopened':
      return { ...state, open: openImport(open.sessionId, open.visit + 1) };
    case 'formatChosen':
      return withOpen(takeFormat(state, action.format), { error: undefined });
    case 'fileChosen':
      return withOpen({ ...state, selectedFile: action.file }, { error: undefined });
    case 'planStatusChosen':
      return { ...state, targetPlanStatus: action.status };
    case 'stepTaken':
      return withOpen(state, { step: action.step, error: undefined, pdfFocus: undefined });
    case 'warningsAcknowledged':
      return withOpen(state, { warningsAcknowledged: action.isAcknowledged });
    case 'copyChanged':
      return withOpen(state, { separateCopy: { ...open.separateCopy, ...action.separateCopy } });
    case 'pdfShown':
      return withOpen(state, { pdfFocus: action.target });
  }
}

function withOpen(state: WizardState, changes: Partial<OpenImport>): WizardState {
  return { ...state, open: { ...state.open, ...changes } };
}

/**
 * Opens the import that the address names. The answer to an upload is used as it is; any other import is fetched.
 */
function goToAddress(state: WizardState, sessionId: string | undefined): WizardState {
  const { uploaded } = state;
  const next = { ...state, uploaded: undefined, open: openImport(sessionId, state.open.visit + 1) };
  if (uploaded === undefined || uploaded.sessionId !== sessionId) return next;
  return withOpen(next, { content: uploaded, step: stepAfterUpload(uploaded) });
}

function takeAnswer(state: WizardState, action: Answer & { readonly visit: number }): WizardState {
  if (action.type === 'writeEnded' && action.write === 'upload') {
    const next = { ...state, isUploading: false };
    return action.visit === state.open.visit ? withOpen(next, { running: undefined }) : next;
  }
  if (action.visit !== state.open.visit) return state;
  const { open } = state;
  switch (action.type) {
    case 'writeBegun': {
      const isUploading = action.write === 'upload' || state.isUploading;
      return withOpen({ ...state, isUploading }, { running: action.write, error: undefined });
    }
    case 'writeEnded':
      return withOpen(state, { running: undefined });
    case 'failed':
      return withOpen(state, { error: action.error });
    case 'foundDone':
      return withOpen(state, { error: undefined, isApplyInDoubt: false });
    case 'uploaded':
      // If the user has selected another file since, the uploaded one only appears in the list of imports.
      return action.file === state.selectedFile ? { ...state, uploaded: action.answer } : state;
    case 'restored':
      return restore(state, action.answer);
    case 'updated':
      // A change from an earlier visit may be answered before the import has been read.
      return open.content ? update(state, action.answer) : restore(state, action.answer);
    case 'approved':
      return withOpen(update(state, action.answer), { approvedName: action.name });
    case 'compared':
      return withOpen(state, { content: compare(open.content, action) });
    case 'applyKeyMade':
      return withOpen(state, { applyKey: action.key });
    case 'applied':
      return withOpen(state, { ...finish(open, action.result), applyResult: action.result });
    case 'applyUnanswered':
      return withOpen(state, { isApplyInDoubt: true });
    case 'applyChecked': {
      const next = withOpen(update(state, action.answer), { isApplyInDoubt: false });
      if (action.answer.status !== 'FAILED') return next;
      // The import contains the reason for the failure, which a lost answer doesn't tell.
      return withOpen(next, { step: 'result', error: isAnswerLost(open.error) ? undefined : open.error });
    }
  }
}

function restore(state: WizardState, answer: ImportAnswer): WizardState {
  const read = withOpen(state, { content: answer, step: stepToResume(answer), error: undefined });
  if (!isFullSession(answer)) return takeFormat(read, 'pdf');
  const { warningsAcknowledged, targetPlanStatus } = answer;
  const format = isPdfSession(answer) ? 'pdf' : 'excel';
  return withOpen({ ...takeFormat(read, format), targetPlanStatus }, { warningsAcknowledged });
}

/** A file that was selected for the other format is dropped. */
function takeFormat(state: WizardState, format: ImportFormat): WizardState {
  return state.format === format ? state : { ...state, format, selectedFile: undefined };
}

/**
 * Takes over the import and keeps step and input. Once the project exists, whichever request reports it, the result
 * is shown.
 */
function update(state: WizardState, answer: ImportAnswer): WizardState {
  const { open } = state;
  if (!isFullSession(answer)) return withOpen(state, { content: answer });
  const known = open.content && isFullSession(open.content) ? open.content.warnings : [];
  const isApproved = answer.status === 'APPROVED';
  const next = withOpen(isApproved ? { ...state, targetPlanStatus: answer.targetPlanStatus } : state, {
    content: answer,
    warningsAcknowledged: isApproved
      ? answer.warningsAcknowledged
      : open.warningsAcknowledged && !hasNewWarning(known, answer.warnings),
  });
  const isCreated = answer.status === 'APPLIED' && answer.projectId != null;
  return isCreated ? withOpen(next, { step: 'result', error: undefined, isApplyInDoubt: false }) : next;
}

function hasNewWarning(known: readonly ImportIssue[], warnings: readonly ImportIssue[]): boolean {
  const knownKeys = new Set(known.map(identify));
  return warnings.some((warning) => !knownKeys.has(identify(warning)));
}

/** The message isn't compared, since it changes with the user's language. */
function identify({ code, objectKey, lineage, details }: ImportIssue): string {
  return JSON.stringify([code, objectKey, lineage?.sourceKey, details]);
}

/** Ignores a comparison that was requested before the import's last change. */
function compare(
  content: ImportAnswer | undefined,
  { diff, version }: { readonly diff: ImportDiff; readonly version: number },
): ImportAnswer | undefined {
  if (!content || !isFullSession(content) || content.version !== version) return content;
  return { ...content, diff };
}

function finish({ content }: OpenImport, { projectId }: ApplyResult): Partial<OpenImport> {
  const isSession = content && isFullSession(content);
  return {
    content: isSession ? { ...content, status: 'APPLIED', projectId } : content,
    step: 'result',
    error: undefined,
    isApplyInDoubt: false,
  };
}
