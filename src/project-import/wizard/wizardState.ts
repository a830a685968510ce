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

/** The one write that runs for an import. */
export type ImportWrite = 'upload' | 'review' | 'correct' | 'approve' | 'apply' | 'check';

/** All that belongs to one import, and goes with it. */
export interface OpenImport {
  /** As the address names it; without one a file is yet to be uploaded. */
  readonly sessionId: string | undefined;
  /** Counted up each time that an import is opened. What was asked for in an earlier visit counts for nothing. */
  readonly visit: number;
  /** Absent until it is read. */
  readonly content: ImportAnswer | undefined;
  readonly step: ImportStep;
  readonly running: ImportWrite | undefined;
  readonly error: unknown;
  readonly warningsAcknowledged: boolean;
  readonly separateCopy: SeparateCopy;
  /** The separate name that the last approval has sent. The service's answers may lack it. */
  readonly approvedName: string | undefined;
  readonly applyKey: string | undefined;
  readonly applyResult: ApplyResult | undefined;
  /** The creation got no answer. */
  readonly isApplyInDoubt: boolean;
  readonly pdfFocus: PdfFocusTarget | undefined;
}

export interface WizardState {
  readonly format: ImportFormat;
  readonly selectedFile: File | undefined;
  readonly targetPlanStatus: TargetPlanStatus;
  /** Also while another import is open. */
  readonly isUploading: boolean;
  /** What the last upload brought, until the address leads there. */
  readonly uploaded: ImportAnswer | undefined;
  readonly open: OpenImport;
}

/** What comes from a request names the visit in which it was sent. */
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
  /** What had failed was done after all. */
  | { readonly type: 'foundDone' }
  | { readonly type: 'uploaded'; readonly answer: ImportAnswer; readonly file: File | undefined }
  | { readonly type: 'restored'; readonly answer: ImportAnswer }
  /** Whatever else brought the import as it is now. */
  | { readonly type: 'updated'; readonly answer: ImportAnswer }
  | { readonly type: 'approved'; readonly answer: ImportSession; readonly name: string | undefined }
  | { readonly type: 'compared'; readonly diff: ImportDiff; readonly version: number }
  | { readonly type: 'applyKeyMade'; readonly key: string }
  | { readonly type: 'applied'; readonly result: ApplyResult }
  | { readonly type: 'applyUnanswered' }
  /** The import as it is after a creation that didn't succeed at once. */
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

/** What was just uploaded is there already; everything else is read. */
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
      // Whoever has chosen another file by now finds this one among his imports.
      return action.file === state.selectedFile ? { ...state, uploaded: action.answer } : state;
    case 'restored':
      return restore(state, action.answer);
    case 'updated':
      return update(state, action.answer);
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
      return action.answer.status === 'FAILED' ? withOpen(next, { step: 'result' }) : next;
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

/** A file that was chosen for the other format won't do. */
function takeFormat(state: WizardState, format: ImportFormat): WizardState {
  return state.format === format ? state : { ...state, format, selectedFile: undefined };
}

/** Step and input stay, unless the project is there: whichever request tells of it, its result is what counts. */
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

/** Its message is in the user's language, which can change. */
function identify({ code, objectKey, lineage, details }: ImportIssue): string {
  return JSON.stringify([code, objectKey, lineage?.sourceKey, details]);
}

/** A comparison that was asked for before a change says nothing of the import as it is now. */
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
