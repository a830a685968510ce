import type { ReactNode } from 'react';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import type { PlanKindEntry } from '../planKinds.ts';
import { DraftForm } from './DraftForm.tsx';
import { PlanApproval } from './PlanApproval.tsx';
import { nothingApproved, showValidation } from './planApproval.ts';
import type { SplicePlan } from './planParts.ts';

interface Props {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly plan: SplicePlan;
  /** The tools that change the draft's content. */
  readonly tools: ReactNode;
  readonly onApproved: () => void;
}

/** Everything that the office needs to turn a draft into the active plan. */
export function DraftWork({ kind, plan, tools, onApproved }: Props) {
  const [approval, setApproval, endApproval] = useKeptInput(
    `plan-approval:${plan.id}`,
    () => nothingApproved,
    ({ carryReason }) => carryReason.trim() !== '',
  );
  return (
    <>
      {tools}
      <DraftForm
        kind={kind}
        plan={plan}
        onSave={() => setApproval((current) => showValidation(current, undefined))}
      />
      <PlanApproval
        kind={kind}
        plan={plan}
        approval={approval}
        onChange={setApproval}
        onApproved={() => {
          endApproval();
          onApproved();
        }}
      />
    </>
  );
}
