import type { BlockProps } from '../object/ObjectWork.ts';

/** The splices of the open closure or POP, to be recorded with or without a signal. */
export function FieldSplicePlan(_props: BlockProps) {
  return null;
}
