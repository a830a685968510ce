import type { FieldValues } from '../../core/contracts/editing.ts';
import type { ImportEntryKind } from '../../core/contracts/enumerations.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly kind: ImportEntryKind;
  readonly fields: FieldValues;
  readonly onChange: (fields: FieldValues) => void;
}

/** What an entry of a kind says of the object that it proposes. */
export function SourceFieldsForm(_: Props) {
  return <ComingScreen />;
}
