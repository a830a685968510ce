import { translateFirst } from '../../translations/translate.ts';

/** What the action of a history entry is called, in every history alike. */
export function nameAction(action: string, fallback: string): string {
  return translateFirst([`editing.actions.${action}`, `auditActions.${action}`]) ?? fallback;
}
