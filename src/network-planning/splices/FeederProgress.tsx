import { CircleCheck } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';
import { isCabinetUnset, type MeasuredFeeder } from './muffePlanState.ts';

/** How many of a cable's tubes lead on, or what has to come first. */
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
