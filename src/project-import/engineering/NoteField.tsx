/*
 * Renders a text field for a note with a limit of 4000 characters; the caller owns the value and
 * receives each change as a plain string, not as an event.
 */
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly value: string;
  readonly onChange: (note: string) => void;
}

/** An optional note about the edited object. */
export function NoteField({ value, onChange }: Props) {
  const { t } = useTexts();
  return (
    <div className="import-note">
      <TextField
        label={t('projectImport.engineering.fields.noteOptional')}
        maxLength={4000}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
    </div>
  );
}
