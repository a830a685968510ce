import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly value: string;
  readonly onChange: (note: string) => void;
}

/** What an editor leaves to be written down about its object. */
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
