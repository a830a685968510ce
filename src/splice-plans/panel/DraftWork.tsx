import { type ReactNode, useState } from 'react';
import type { PlanKindEntry } from '../planKinds.ts';
import { DraftForm } from './DraftForm.tsx';
import { PlanApproval } from './PlanApproval.tsx';
import { nothingApproved, showValidation } from './planApproval.ts';
import type { SplicePlan } from './planParts.ts';

interface Props {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly projectId: string;
  readonly plan: SplicePlan;
  /** What changes its content. */
  readonly tools: ReactNode;
}

/** The office's way from a draft to a plan in force. */
export function DraftWork({ kind, projectId, plan, tools }: Props) {
  const path = kind.planPath(projectId, plan.id);
  const [approval, setApproval] = useState(nothingApproved);
  return (
    <>
      <DraftForm
        path={path}
        plan={plan}
        onSave={() => setApproval((current) => showValidation(current, undefined))}
      />
      {tools}
      <PlanApproval kind={kind} path={path} plan={plan} approval={approval} onChange={setApproval} />
    </>
  );
}
