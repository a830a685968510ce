import type { EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import { type TextKey, type TextValues, translateFirst } from '../../translations/translate.ts';

export interface TaskTexts {
  readonly title: string;
  readonly description: string;
  /** Empty for an info, and if the text would only repeat the description. */
  readonly cause: string;
}

/** Returns the texts of a task, from the translations if they contain them. */
export function describeTask(group: EngineeringGroup): TaskTexts {
  const { titleKey, titleParams, descriptionKey, descriptionParams, severity } = group;
  const title = textOf(titleKey, titleParams) ?? (group.objectRef.label || group.type);
  const description = textOf(descriptionKey, descriptionParams) ?? group.cause;
  const cause = textOf(group.causeKey, group.causeParams) ?? group.cause;
  return { title, description, cause: severity === 'INFO' || cause === description ? '' : cause };
}

/** Returns the text for a key that the service has sent, or undefined if the translations don't contain it. */
export function textOf(key: string | undefined, values: TextValues = {}): string | undefined {
  return key ? translateFirst([key], values) : undefined;
}

const editorTexts = {
  POP_EDITOR: 'definePop',
  CABLE_EDITOR: 'checkCable',
  EVS_EDITOR: 'assignEvs',
  MUFFE_SPLICE_EDITOR: 'checkSplices',
  RESERVE_EDITOR: 'checkReserves',
  OBJECT_EDITOR: 'fix',
  INFO_ONLY: 'fix',
} as const;

export function nameEditorButton({ type, allowedEditor }: EngineeringGroup): TextKey {
  if (type === 'HEADER_DETAIL_MISMATCH') return 'projectImport.engineering.actions.openCableSpliceMap';
  if (type === 'MUFFE_UNALLOCATED_TUBES') return 'projectImport.engineering.actions.assignMuffeSplice';
  return `projectImport.engineering.actions.${editorTexts[allowedEditor]}`;
}

const settledByFix = ['CABLE_HK_BD_CAPACITY_EXCEEDED', 'MUFFE_UNALLOCATED_TUBES'];

/** Whether the editor, rather than a fix, is the main way to resolve the task. */
export function isEditorFirst({ severity, type, allowedActions }: EngineeringGroup): boolean {
  const hasFix = ['NORMALIZE_EVS_LOCAL_FIBERS', 'EXCLUDE_HOUSE_DROPS'].some((kind) =>
    allowedActions.includes(kind),
  );
  return severity === 'BLOCKER' && !hasFix && !settledByFix.includes(type);
}

const MOST_ROWS = 12;
const MOST_VALUES = 3;

/** Formats a place in the workbook with the values found there. */
export function describeSource({ sheet, rows, rawValues }: EngineeringGroup['sourceTrace'][number]): string {
  const shown = rows.slice(0, MOST_ROWS).map((row) => `#${row}`);
  const places = shown.length === 0 ? '—' : shown.join(', ') + (rows.length > MOST_ROWS ? '…' : '');
  const values = rawValues.slice(0, MOST_VALUES).join('; ');
  return `${sheet}: ${places}${values && ` (${values})`}`;
}
