import { nameObject } from '../../core/display/nameObject.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ObjectWork } from './ObjectWork.ts';

interface Props extends Pick<ObjectWork, 'object' | 'places'> {
  readonly onChoose: (objectId: string) => void;
}

/** Asks at which end of the cable the crew is: comments and photos are recorded for the object at that end. */
export function CablePlaces({ object, places, onChoose }: Props) {
  const { t } = useTexts();
  if (places.length < 2) return null;
  const label = t('offlineField.cablePlace');
  return (
    <div className="stack">
      <p>{label}</p>
      <ChoiceButtons
        label={label}
        items={places.map(({ id, kind, label }) => ({ value: id, label: nameObject({ label, kind }) }))}
        value={object.id}
        onChange={onChoose}
      />
    </div>
  );
}
