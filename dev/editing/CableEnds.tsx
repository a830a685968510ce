/*
 * Shows one fixture cable as a label, as a label with rezizCount null seen from its second end,
 * and as one panel for each end.
 */
import { CableEndPanel } from '../../src/editing/cables/CableEndPanel.tsx';
import { CableLabel } from '../../src/editing/cables/CableLabel.tsx';
import { makeCable, projectId } from '../../src/editing/editingFixtures.ts';

export function CableEnds() {
  // Made anew on each render, so nothing changed here would last.
  const cable = makeCable();
  return (
    <section className="panel">
      <p>
        <CableLabel cable={cable} />
      </p>
      <p>
        <CableLabel cable={{ ...cable, rezizCount: null }} objectId={cable.ends[1]?.endpoint.id} />
      </p>
      {cable.ends.map((end) => (
        <CableEndPanel key={end.id} projectId={projectId} cable={cable} end={end} user={{ role: 'ADMIN' }} />
      ))}
    </section>
  );
}
