import { Trash2 } from 'lucide-react';
import { Link } from 'react-router';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange, searchIn } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { BundleExtensionInput, MicroductBundle } from '../../core/contracts/bundles.ts';
import { LocationType } from '../../core/contracts/enumerations.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusOpenerOnUnmount } from '../../core/ui/useFocusOpenerOnUnmount.ts';
import { FormToggle } from '../../editing/forms/FormToggle.tsx';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { objectRoute } from '../../editing/objectRoute.ts';
import { ObjectTypePicker } from '../../editing/pickers/ObjectTypePicker.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { bundlePath, bundleQuery } from './bundleQueries.ts';
import './bundles.css';
import { nameLocation } from './nameLocation.ts';

interface Props {
  readonly bundle: MicroductBundle;
  readonly isAdmin: boolean;
}

const kinds = { SCHACHT: 'Schacht', KVZ: 'Kvz', POP: 'Pop' } as const;

/** The manholes, cabinets and POPs that a bundle passes. */
export function BundleLocations({ bundle, isAdmin }: Props) {
  const { t } = useTexts();
  const write = useFibreWrite();

  function remove(locationId: string) {
    const path = joinPaths(bundlePath(bundle), apiPath`/locations/${locationId}`);
    // Not 'repeatable': if the removal was stored, the bundle has a new version, and the same request would be
    // refused.
    const outcome = searchChange(bundleQuery(bundle.projectId, bundle.id), ({ locations }) =>
      locations.every(({ id }) => id !== locationId),
    );
    const body = { version: bundle.version };
    write.mutate(serverWrite<VersionInput>('DELETE', path, body, outcome, { versionOf: bundlePath(bundle) }));
  }

  return (
    <>
      {isAdmin ? (
        <FormToggle title={t('reziz.locations')} label={t('reziz.addLocation')}>
          {(close) => <AddLocation bundle={bundle} onAdded={close} />}
        </FormToggle>
      ) : (
        <h2>{t('reziz.locations')}</h2>
      )}
      {write.isPending && <SavingNote />}
      <ErrorAlert error={write.error} />
      {bundle.locations.length === 0 ? (
        <p className="soft">{t('reziz.noLocations')}</p>
      ) : (
        <ul className="panel rows bundle-locations">
          {bundle.locations.map((location) => (
            <li key={location.id} ref={focusParentOnUnmount}>
              <Link to={objectRoute(bundle.projectId, { kind: kinds[location.type], id: location.objectId })}>
                {nameLocation(location)}
              </Link>
              {isAdmin && (
                <IconButton
                  icon={Trash2}
                  label={`${t('delete')} · ${nameLocation(location)}`}
                  disabled={write.isPending}
                  onPress={() => remove(location.id)}
                />
              )}
            </li>
          ))}
        </ul>
      )}
    </>
  );
}

interface AddLocationProps {
  readonly bundle: MicroductBundle;
  readonly onAdded: () => void;
}

function AddLocation({ bundle, onAdded }: AddLocationProps) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const [{ type, id }, choose, forgetSent] = useKeptInput<BundleExtensionInput['location']>(
    `bundle-place:${bundle.id}`,
    () => ({ type: 'SCHACHT', id: '' }),
    (chosen) => chosen.id !== '',
  );
  useFocusOpenerOnUnmount();

  function add() {
    const path = joinPaths(bundlePath(bundle), apiPath`/locations`);
    const input = { version: bundle.version, location: { type, id } };
    const search = searchIn(bundleQuery(bundle.projectId, bundle.id), ({ locations }) =>
      locations.find(({ objectId }) => objectId === id),
    );
    write.mutate(
      serverWrite<BundleExtensionInput>('POST', path, input, search, { versionOf: bundlePath(bundle) }),
      { isCreation: true, onStored: forgetSent, onSuccess: onAdded },
    );
  }

  return (
    <div className="stack add-location">
      <label>
        {t('reziz.objectType')}
        <select
          value={type}
          onChange={({ target }) => choose({ type: LocationType.parse(target.value), id: '' })}
        >
          {LocationType.options.map((option) => (
            <option key={option} value={option}>
              {t(`reziz.object.${option}`)}
            </option>
          ))}
        </select>
      </label>
      <ObjectTypePicker
        projectId={bundle.projectId}
        type={type}
        value={id}
        onChange={(chosen) => choose({ type, id: chosen })}
      />
      {write.isPending && <SavingNote />}
      <ErrorAlert error={write.error} />
      <RunButton className="primary" disabled={id === ''} isRunning={write.isPending} onClick={add}>
        {t('reziz.addLocation')}
      </RunButton>
    </div>
  );
}
