import { translate, translateFirst } from '../../translations/translate.ts';
import type { ProjectStatus } from '../contracts/enumerations.ts';

/** What every screen calls the state of an object or a splice: work that goes on has two codes, but one name. */
export function nameState(state: string): string {
  const code = state === 'ACTIVE' ? 'IN_PROGRESS' : state;
  return translateFirst([`statuses.${code}`, `work.states.${code}`]) ?? state;
}

/** The same where objects are counted or chosen by their state. */
export function nameObjectState(state: string): string {
  return state === 'BLOCKED' ? translate('remaining.attention') : nameState(state);
}

export function nameProjectStatus(status: ProjectStatus): string {
  return translate(status === 'ACTIVE' ? 'active' : 'archived');
}
