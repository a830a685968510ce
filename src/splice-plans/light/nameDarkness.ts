import { translate } from '../../translations/translate.ts';
import type { Endpoint } from './PlanUse.ts';
import { nameKeeper } from './UnlitPoints.tsx';

/** What is said beside a tube that brings no light. */
export function nameDarkness(keeper: Endpoint | undefined): string {
  const kept = keeper && translate('planningFlow.keptAt', { place: nameKeeper(keeper) });
  return [translate('planningFlow.arrivesDark'), kept].filter(Boolean).join(' · ');
}
