/*
 * Shows the sync state and the stored operations, with buttons to deliver them, to discard one of
 * them and to move the clock. The rows are made from the properties alone, so a step becomes
 * visible here only when the page passes in new data.
 */
import type { QueuedOperation, SyncState } from '../../src/offline/offlineTypes.ts';
import type { Device } from './openDevice.ts';

interface Props {
  readonly device: Device;
  readonly operations: readonly QueuedOperation[];
  readonly syncState: SyncState;
  /**
   * Takes a function that returns a promise. Moving the clock is synchronous and is therefore
   * wrapped in an async function.
   */
  readonly run: (step: () => Promise<unknown>) => void;
}

/** The queue as it is stored, newest first. */
export function QueuePanel({ device, operations, syncState, run }: Props) {
  // An hour is 60 * 60 * 1000 = 3,600,000 milliseconds. The operations are reversed into a new
  // array, which leaves the property untouched, and payloads are cut to 80 characters to keep the
  // rows short.
  const { layer, clock } = device;
  return (
    <section className="panel">
      <h2>Queue</h2>
      <p role="status">{JSON.stringify(syncState)}</p>
      <div className="actions">
        <button type="button" onClick={() => run(() => layer.runSync())}>
          Deliver what is due
        </button>
        <button type="button" onClick={() => run(() => layer.runSync(true))}>
          Deliver everything
        </button>
        <button type="button" onClick={() => run(async () => clock.letPass(3_600_000))}>
          Let an hour pass
        </button>
      </div>
      <table className="v-data-table">
        <thead>
          <tr>
            {['Number', 'Operation', 'Payload', 'State', 'Error', ''].map((title) => (
              <th key={title} scope="col">
                {title}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {operations.toReversed().map(({ wire, localSequence, syncStatus, lastError }) => (
            <tr key={wire.operationId}>
              <td>{localSequence}</td>
              <td>{wire.operationType}</td>
              <td>{JSON.stringify(wire.payload).slice(0, 80)}</td>
              <td>{syncStatus}</td>
              <td>{lastError}</td>
              <td>
                <button type="button" onClick={() => run(() => layer.cancelOperation(wire.operationId))}>
                  Discard
                </button>
              </td>
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  );
}
