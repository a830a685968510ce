import { translateFirst } from '../../translations/translate.ts';

/** What the action of a history entry is called, in every history alike. */
export function nameAction(action: string, fallback: string): string {
  const places = ['editing.actions', 'auditActions', 'work.actions'];
  return translateFirst(places.map((place) => `${place}.${action}`)) ?? fallback;
}
