import type { EndpointType, LocationType } from '../../core/contracts/enumerations.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { RemoteObjectPicker } from './RemoteObjectPicker.tsx';

interface Props {
  readonly projectId: string;
  readonly type: EndpointType | LocationType;
  /** Empty for none. */
  readonly value: string;
  readonly onChange: (objectId: string) => void;
}

const kinds = { SCHACHT: 'Schacht', KVZ: 'Kvz', POP: 'Pop', MUFFE: 'Muffe' } as const;

/** The choice of an object that a cable can end at or a bundle run past. */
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
