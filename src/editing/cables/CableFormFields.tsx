import { type ChangeEvent, type ComponentProps, Fragment, type ReactNode } from 'react';
import { CableOrigin } from '../../core/contracts/enumerations.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { UnknownOption } from '../../core/ui/UnknownOption.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { cableFormNumbers, startCableForm } from './cableForm.ts';

type FieldName = keyof ReturnType<typeof startCableForm>;
type NumberName = keyof typeof cableFormNumbers;

/** The part of `useVersionedForm` that the fields need. The form may contain further fields. */
interface CableForm {
  readonly text: (name: Exclude<FieldName, NumberName>) => {
    readonly name: string;
    readonly value: string;
    readonly 'aria-invalid': boolean;
    readonly onChange: (
      event: ChangeEvent<HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement>,
    ) => void;
  };
  readonly number: (
    name: NumberName,
  ) => Pick<ComponentProps<typeof DecimalField>, 'value' | 'limits' | 'isInvalid' | 'onChange'>;
}

/** The fields for a cable's construction. The form must begin with the values of `startCableForm`. */
export function CableFormFields({ form }: { readonly form: CableForm }) {
  const { t } = useTexts();
  // Keyed by field name, so that the compiler reports a missing input.
  const inputs: Readonly<Record<FieldName, ReactNode>> = {
    rezizCount: <DecimalField label={t('reziz.rezizCount')} {...form.number('rezizCount')} required />,
    fibersPerTube: (
      <DecimalField label={t('reziz.fibersPerTube')} {...form.number('fibersPerTube')} required />
    ),
    origin: (
      <label>
        {t('reziz.origin')}
        <select {...form.text('origin')}>
          {CableOrigin.options.map((origin) => (
            <option key={origin} value={origin}>
              {t(`reziz.origins.${origin}`)}
            </option>
          ))}
          <UnknownOption value={form.text('origin').value} known={CableOrigin.options} />
        </select>
      </label>
    ),
    cableDesignation: (
      <TextField label={t('reziz.designation')} {...form.text('cableDesignation')} maxLength={200} />
    ),
    cableNote: (
      <label>
        {t('description')}
        <TextArea {...form.text('cableNote')} maxLength={4000} />
      </label>
    ),
  };
  return Object.entries(inputs).map(([name, input]) => <Fragment key={name}>{input}</Fragment>);
}
