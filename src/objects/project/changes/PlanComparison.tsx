import type { ChangePreview, TechnicalChange } from '../../../core/contracts/technicalChanges.ts';
import { shortenUuid } from '../../../core/display/shortenUuid.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { PlanOwner } from '../../PlanLinks.tsx';

interface Props {
  readonly projectId: string;
  readonly plan: TechnicalChange['plans'][number] | undefined;
  readonly result: ChangePreview['plans'][number];
}

/** Compares the splices of a draft with the plan that it replaces, and lists what the draft still lacks. */
export function PlanComparison({ projectId, plan, result }: Props) {
  const { t, tFirst } = useTexts();
  const { comparison, errors, planId } = result;
  return (
    <div>
      <p>
        <b>{plan ? <PlanOwner projectId={projectId} plan={plan} /> : shortenUuid(planId).primary}</b>
      </p>
      <p>{t('stage322.comparison', comparison)}</p>
      <p className="soft">{t('stage322.carrySummary', comparison)}</p>
      {errors.length > 0 && (
        <ul className="work-warning">
          {errors.map((code) => (
            <li key={code}>
              {tFirst([`pop.validationErrors.${code}`, `reziz.validationErrors.${code}`]) ?? code}
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
