import type { ChangeEventHandler } from 'react';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Field {
  readonly name: string;
  readonly value: string;
  readonly 'aria-invalid': boolean;
  readonly onChange: ChangeEventHandler<HTMLInputElement | HTMLTextAreaElement>;
}

interface Props {
  readonly form: { readonly text: (name: 'designation' | 'address' | 'note') => Field };
}

export function PopFormFields({ form }: Props) {
  const { t } = useTexts();
  return (
    <>
      <TextField
        label={t('reziz.designation')}
        {...form.text('designation')}
        required
        maxLength={200}
        autoComplete="off"
      />
      <TextField label={t('address')} {...form.text('address')} maxLength={500} autoComplete="off" />
      <label>
        {t('description')}
        <TextArea {...form.text('note')} rows={2} maxLength={4000} />
      </label>
    </>
  );
}
