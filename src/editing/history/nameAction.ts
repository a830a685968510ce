import { translateFirst } from '../../translations/translate.ts';

/** Returns the name of an action, the same in every history. */
export function nameAction(action: string, fallback: string): string {
  const places = ['editing.actions', 'auditActions', 'work.actions'];
  return translateFirst(places.map((place) => `${place}.${action}`)) ?? fallback;
}
