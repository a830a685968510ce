/*
 * Connects the panels to the device. What is stored comes in through the vault hook, and an empty
 * user id switches the page to the sign-in form. Changes go the other way: the panels hand their
 * steps to one shared runner, which reports a failure at the top of the page.
 */
import { type FormEvent, useState } from 'react';
import { syncErrorCode } from '../../src/offline/offlineError.ts';
import { ObjectPanel } from './ObjectPanel.tsx';
import type { Device } from './openDevice.ts';
import { QueuePanel } from './QueuePanel.tsx';
import { SignIn } from './SignIn.tsx';
import { useVault } from './useVault.ts';

/**
 * A page for the offline layer without the rest of the application: it offers a crew's steps and shows what is
 * stored.
 */
export function DevicePage({ device }: { readonly device: Device }) {
  const { layer } = device;
  const { userId, value } = useVault(device);
  // Holds an error code. The empty string means that there is nothing to report and hides the
  // alert.
  const [failure, setFailure] = useState('');
  const [projectId, setProjectId] = useState('');

  // Clears the previous failure before the step starts, so an old message does not remain beside a
  // new attempt. A rejected promise ends here as a code, and the result of a successful step is
  // ignored.
  function run(step: () => Promise<unknown>) {
    setFailure('');
    step().catch((error) => setFailure(syncErrorCode(error)));
  }

  // Reads the name before the asynchronous step begins, because the event's current target is only
  // set while the handler runs.
  function takeAlong(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    const name = String(new FormData(event.currentTarget).get('name'));
    run(async () => setProjectId(await device.takeAlong(name)));
  }

  // Until the hook delivers a value, the lists are empty and the sync state is read directly from
  // the layer.
  const { packages = [], operations = [], syncState = layer.getSyncState() } = value ?? {};
  // Falls back to the first package if nothing is chosen yet or the chosen project is not stored.
  // Without packages this is undefined, and the object panel is left out.
  const chosen = packages.find(({ project }) => project.id === projectId) ?? packages[0];
  return (
    <main className="v-content">
      {failure !== '' && <p role="alert">{failure}</p>}
      {userId === '' ? (
        <SignIn
          onSignIn={(login, password) => run(() => device.signIn(login, password))}
          onContinue={() => run(() => layer.openDeviceVault())}
        />
      ) : (
        <>
          <section className="panel">
            <h2>{layer.getVaultIdentity()?.name}</h2>
            <button type="button" onClick={() => run(device.signOut)}>
              Sign out
            </button>
          </section>
          <form className="panel" onSubmit={takeAlong}>
            <h2>Projects on the device</h2>
            <ul className="rows">
              {packages.map(({ project, objectCount, issuedAt, deleted, revoked }) => (
                <li key={project.id}>
                  <button type="button" onClick={() => setProjectId(project.id)}>
                    {project.name ?? project.id}
                  </button>
                  {objectCount} objects of {issuedAt} {deleted && 'deleted'} {revoked && 'revoked'}
                </li>
              ))}
            </ul>
            <label>
              Project
              <input name="name" defaultValue="Auenviertel" />
            </label>
            <button type="submit">Take along</button>
          </form>
          {chosen && <ObjectPanel device={device} stored={chosen} operations={operations} run={run} />}
          <QueuePanel device={device} operations={operations} syncState={syncState} run={run} />
        </>
      )}
    </main>
  );
}
