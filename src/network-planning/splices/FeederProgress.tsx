import { CircleCheck } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';
import { isCabinetUnset, type MeasuredFeeder } from './muffePlanState.ts';

/**
 * Shows how many tubes of a feeder (a cable that leaves the closure) have a splice, or that the cabinet's tubes
 * have to be selected first.
 */
export function FeederProgress({ feeder, done, total }: MeasuredFeeder) {
  const { t } = useTexts();
  if (isCabinetUnset(feeder)) return <small className="due">{t('planningFlow.chooseActive')}</small>;
  const text = t(feeder.kvzId ? 'planningFlow.mappingCount' : 'planningFlow.transitCount', { done, total });
  if (done < total) return <small>{text}</small>;
  return (
    <small className="complete">
      <CircleCheck size={16} aria-hidden /> {text}
    </small>
  );
}
