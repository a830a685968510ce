import { LocateFixed } from 'lucide-react';
import { useState } from 'react';
import type { Version } from '../../core/contracts/fields.ts';
import { measurePosition } from '../../core/platform/measurePosition.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type PlacedObject, writeCoordinates } from './writeCoordinates.ts';

interface Props extends PlacedObject {
  /** Name of the object, for the question whether to save the position. */
  readonly label: string;
  /**
   * The record's current version. It may change while the dialog is open, so that a retry after a refusal can
   * succeed.
   */
  readonly version: Version;
  readonly disabled?: boolean;
  /** Whether to show only an icon, where other buttons are used more often. */
  readonly isQuiet?: boolean;
  readonly onSaved?: () => void;
}

interface Fix {
  readonly latitude: number;
  readonly longitude: number;
  /** In metres. */
  readonly accuracy: number;
}

type State = Fix | 'idle' | 'measuring' | 'unsupported' | 'failed' | 'saved';

const MAXIMUM_AGE_MS = 30_000;

/** Measures the device's position and saves it for an object, once the user has confirmed it. */
export function GpsCoordinateButton(props: Props) {
  const { label, version, disabled = false, isQuiet = false, onSaved, ...object } = props;
  const { t } = useTexts();
  const write = useServerWrite('coordinates');
  const [state, setState] = useState<State>('idle');
  const fix = typeof state === 'object' ? state : undefined;

  async function measure() {
    write.reset();
    if (!navigator.geolocation) return setState('unsupported');
    setState('measuring');
    setState(await measurePosition(MAXIMUM_AGE_MS).then(toFix, () => 'failed' as const));
  }

  function save({ latitude, longitude }: Fix) {
    write.mutate(writeCoordinates(object, { latitude, longitude, version, source: 'GPS' }), {
      onSuccess() {
        setState('saved');
        onSaved?.();
      },
    });
  }

  const failure = write.error && <ErrorState error={write.error} />;
  const action = t(state === 'measuring' ? 'projectMap.gettingGps' : 'projectMap.refineGps');
  return (
    <div className="stack">
      <div className="actions">
        <RunButton
          className={isQuiet ? 'icon' : undefined}
          title={isQuiet ? action : undefined}
          isRunning={state === 'measuring' || write.isPending}
          disabled={disabled}
          onClick={() => void measure()}
          data-testid={`${object.kind.toLowerCase()}-gps-refine-btn`}
        >
          <LocateFixed size={20} className={state === 'measuring' ? 'spinning' : undefined} aria-hidden />
          <span className="text">{action}</span>
        </RunButton>
      </div>
      {state === 'unsupported' && <p role="alert">{t('projectMap.gpsUnsupported')}</p>}
      {state === 'failed' && <p role="alert">{t('projectMap.gpsError')}</p>}
      {state === 'saved' && (
        <p role="status" className="done-note">
          {t('projectMap.gpsSaved')}
        </p>
      )}
      {!fix && failure}
      {fix && (
        <ConfirmDialog
          title={t('projectMap.gpsConfirmTitle')}
          busy={write.isPending}
          onConfirm={() => save(fix)}
          onCancel={() => setState('idle')}
        >
          <Unsaved name={`gps/${object.kind}/${object.objectId}`} />
          <p>
            {t('projectMap.gpsConfirmBody', {
              label,
              lat: fix.latitude.toFixed(6),
              lng: fix.longitude.toFixed(6),
              accuracy: fix.accuracy,
            })}
          </p>
          {write.isPending && <SavingNote />}
          {failure}
        </ConfirmDialog>
      )}
    </div>
  );
}

/**
 * Marks the measured position as unsaved until the user has decided. A separate component, since a long list has
 * hundreds of these buttons, but only one open dialog.
 */
function Unsaved({ name }: { readonly name: string }) {
  useDirtyFlag(name, true);
  return null;
}

function toFix({ coords }: GeolocationPosition): Fix {
  return {
    latitude: Number(coords.latitude.toFixed(6)),
    longitude: Number(coords.longitude.toFixed(6)),
    // Some devices report no accuracy.
    accuracy: Math.round(coords.accuracy || 0),
  };
}
