import { translate, translateFirst } from '../../translations/translate.ts';
import type { ProjectStatus } from '../contracts/enumerations.ts';

/**
 * Returns the name of an object's or splice's state, the same on every screen. Two codes stand for work in progress
 * and share a name.
 */
export function nameState(state: string): string {
  const code = state === 'ACTIVE' ? 'IN_PROGRESS' : state;
  return translateFirst([`statuses.${code}`, `work.states.${code}`]) ?? state;
}

/** Like `nameState`, but for lists, counts and filters of objects, where BLOCKED has another name. */
export function nameObjectState(state: string): string {
  return state === 'BLOCKED' ? translate('remaining.attention') : nameState(state);
}

export function nameProjectStatus(status: ProjectStatus): string {
  return translate(`statuses.${status}`);
}
