import type { EndpointType, LocationType } from '../../core/contracts/enumerations.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { RemoteObjectPicker } from './RemoteObjectPicker.tsx';

interface Props {
  readonly projectId: string;
  readonly type: EndpointType | LocationType;
  /** Empty if no object is chosen. */
  readonly value: string;
  readonly onChange: (objectId: string) => void;
}

const kinds = { SCHACHT: 'Schacht', KVZ: 'Kvz', POP: 'Pop', MUFFE: 'Muffe' } as const;

/** Selects an object at which a cable can end, or that a bundle can run past. */
export function ObjectTypePicker({ projectId, type, value, onChange }: Props) {
  const { t } = useTexts();
  return (
    <RemoteObjectPicker
      projectId={projectId}
      kind={kinds[type]}
      title={t(`reziz.object.${type}`)}
      value={value}
      onChange={(id) => onChange(id ?? '')}
      required
    />
  );
}
