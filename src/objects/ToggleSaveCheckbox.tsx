import type { Changed } from '../core/api/refreshQueries.ts';
import type { ServerWrite } from '../core/api/serverWrite.ts';
import type { UserRef, Version } from '../core/contracts/fields.ts';
import { softHyphens } from '../core/display/softHyphens.ts';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { ChangedByLine } from '../editing/ChangedByLine.tsx';
import { SavingNote } from '../editing/writing/SavingNote.tsx';
import { useOptimisticCheckbox } from '../editing/writing/useOptimisticCheckbox.ts';
import { useServerWrite } from '../editing/writing/useServerWrite.ts';

interface Props {
  readonly label: string;
  /** The state on the server. */
  readonly checked: boolean;
  readonly version: Version;
  readonly disabled?: boolean;
  readonly createWrite: (isDone: boolean, version: Version) => ServerWrite;
  /** What the write changes. This decides which data is refetched. */
  readonly changes?: Changed;
  readonly person?: UserRef | null | undefined;
  readonly date?: string | null | undefined;
}

/** A checkbox that is saved immediately. Shows the new state until the record has been refetched. */
export function ToggleSaveCheckbox(props: Props) {
  const { label, checked, version, disabled = false, createWrite, changes = 'closure', person, date } = props;
  const write = useServerWrite(changes);
  const box = useOptimisticCheckbox({ write, checked, version, disabled, createWrite });
  const changedBy = date && <ChangedByLine person={person} date={date} />;
  return (
    <div className="grow">
      <label className="check">
        <input {...box} />
        <span>
          {softHyphens(label)}
          {write.isPending ? <SavingNote>{changedBy}</SavingNote> : changedBy}
        </span>
      </label>
      <ErrorAlert error={write.error} />
    </div>
  );
}
