/*
 * Shows the edit tools for a splice plan and a splice assignment, plus a button that sends an edit
 * event for the plan.
 */
import { ObjectEditTools } from '../../src/editing/dialog/ObjectEditTools.tsx';
import { projectId } from '../../src/editing/editingFixtures.ts';

/** What plans and splices are edited with. */
export function PlanEdits() {
  // The key joins kind and id, the same pair the first tools get.
  const detail = { key: `SplicePlan/${projectId}` };
  return (
    <section className="panel">
      <ObjectEditTools projectId={projectId} kind="SplicePlan" id={projectId} canEdit />
      <button type="button" onClick={() => window.dispatchEvent(new CustomEvent('nrv:edit', { detail }))}>
        Neue Revision
      </button>
      <ObjectEditTools projectId={projectId} kind="SpliceAssignment" id={projectId} label="HK-Bd 3" canEdit />
    </section>
  );
}
