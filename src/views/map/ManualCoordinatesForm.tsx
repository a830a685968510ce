import { CoordinatesInput, type MapObject } from '../../core/contracts/mapModel.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { writeCoordinates } from './writeCoordinates.ts';

interface Props {
  readonly projectId: string;
  readonly item: MapObject;
  readonly onClose: () => void;
}

/** Types an object's place, or takes it off the map. */
export function ManualCoordinatesForm({ projectId, item, onClose }: Props) {
  const { t } = useTexts();
  const { latitude, longitude, version } = item;
  const place = { projectId, kind: item.coordKind, objectId: item.coordTargetId };
  const write = useServerWrite('coordinates');
  const form = useVersionedForm({
    values: { latitude, longitude, source: 'MANUAL' },
    numbers: {
      latitude: { min: -90, max: 90, inDegrees: true },
      longitude: { min: -180, max: 180, inDegrees: true },
    },
    inseparable: ['latitude', 'longitude'],
    version,
    contract: CoordinatesInput,
    keptAs: `coordinates:${place.kind}/${place.objectId}`,
    write,
    send: (body, then) => write.mutate(writeCoordinates(place, body), then),
    onSaved: onClose,
  });

  function clear() {
    const nowhere = { latitude: '', longitude: '' };
    // Whoever types on while nobody knows what became of it sees what was sent.
    form.change(nowhere);
    form.submitWith(nowhere);
  }

  return (
    <VersionedForm form={form} onCancel={onClose}>
      <DecimalField label={t('latitude')} {...form.number('latitude')} placeholder="51.000000" />
      <DecimalField label={t('longitude')} {...form.number('longitude')} placeholder="10.000000" />
      {latitude !== null && longitude !== null && (
        <RunButton isRunning={write.isPending} onClick={clear}>
          {t('projectMap.clearCoords')}
        </RunButton>
      )}
    </VersionedForm>
  );
}
