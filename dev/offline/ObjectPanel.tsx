/*
 * Lets the user pick an object of the stored project and offers a select for each value that can
 * be entered there. The entries are calculated anew on each render from the package and the queue,
 * so a queued value shows up once the new operations arrive as a property. The steps go to the
 * device through the runner of the page.
 */
import { useState } from 'react';
import type { QueuedOperation, StoredPackage } from '../../src/offline/offlineTypes.ts';
import { listFieldEntries } from './listFieldEntries.ts';
import type { Device } from './openDevice.ts';

interface Props {
  readonly device: Device;
  readonly stored: StoredPackage;
  readonly operations: readonly QueuedOperation[];
  readonly run: (step: () => Promise<unknown>) => void;
}

/** Fields for everything that a crew can enter at an object of a stored project. */
export function ObjectPanel({ device, stored, operations, run }: Props) {
  const [chosenId, setChosenId] = useState('');
  // An id that was chosen in another project matches nothing here, so the first object takes its
  // place.
  const object = stored.objects.find(({ id }) => id === chosenId) ?? stored.objects[0];
  // A project without objects has no panel. This return has to stay below the state hook, since
  // hooks must run on each render.
  if (!object) return null;

  return (
    <section className="panel">
      <h2>{stored.project.name}</h2>
      <label>
        Object
        <select value={object.id} onChange={({ target }) => setChosenId(target.value)}>
          {stored.objects.map(({ id, label }) => (
            <option key={id} value={id}>
              {label}
            </option>
          ))}
        </select>
      </label>
      {listFieldEntries(stored, operations, object.id).map(({ label, shown, values }) => (
        <label key={label}>
          {label}
          <select
            value={String(shown)}
            onChange={({ target }) => {
              // A select delivers text, so the typed value is looked up again: 'false' becomes
              // false and 'null' becomes null. The shown value may be offered without being in the
              // list, and choosing it then finds undefined and queues nothing. A null that was
              // found still counts as a value.
              const value = values.find((candidate) => String(candidate) === target.value);
              if (value !== undefined) run(() => device.enter(object.id, label, value));
            }}
          >
            {[...new Set([shown, ...values])].map((value) => (
              <option key={String(value)}>{String(value)}</option>
            ))}
          </select>
        </label>
      ))}
      <div className="actions">
        <button type="button" onClick={() => run(() => device.comment(object.id, 'Deckel klemmt'))}>
          Comment
        </button>
        <button type="button" onClick={() => run(() => device.photograph(object.id))}>
          Photograph
        </button>
      </div>
    </section>
  );
}
