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

/** Form for typing an object's coordinates, or removing them. */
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
    // Empty the fields as well, so that they show what was sent if the answer is lost and the user goes on typing.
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
