/*
 * Draws the inputs for a cable's counts, origin, designation and note inside a form that belongs
 * to the caller. It keeps no state: `form` gives each input its value and change handler by field
 * name, so values come down and edits go back up through that one object.
 */
import type { ChangeEvent, ComponentProps } from 'react';
import { CableOrigin } from '../core/contracts/enumerations.ts';
import { DecimalField } from '../core/ui/DecimalField.tsx';
import { TextField } from '../core/ui/TextField.tsx';
import { useTexts } from '../translations/useTexts.ts';

/** What the fields need of `useVersionedForm`, whatever else the form asks for. */
interface CableForm {
  /**
   * The result is spread onto a select, a text field and a textarea, hence the three element types
   * in the event.
   */
  readonly text: (name: 'origin' | 'cableDesignation' | 'cableNote') => {
    readonly name: string;
    readonly value: string;
    readonly 'aria-invalid': boolean;
    readonly onChange: (
      event: ChangeEvent<HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement>,
    ) => void;
  };
  /**
   * Taken from the props of `DecimalField`, so that the two cannot drift apart unnoticed; the
   * label is added here.
   */
  readonly number: (
    name: 'rezizCount' | 'fibersPerTube',
  ) => Pick<ComponentProps<typeof DecimalField>, 'value' | 'limits' | 'isInvalid' | 'onChange'>;
}

/** How a cable is built, in a form that begins with `startCableForm`. */
export function CableFormFields({ form }: { readonly form: CableForm }) {
  const { t } = useTexts();
  return (
    <>
      <DecimalField label={t('reziz.rezizCount')} {...form.number('rezizCount')} required />
      <DecimalField label={t('reziz.fibersPerTube')} {...form.number('fibersPerTube')} required />
      <label>
        {t('reziz.origin')}
        <select {...form.text('origin')}>
          {CableOrigin.options.map((origin) => (
            <option key={origin} value={origin}>
              {t(`reziz.origins.${origin}`)}
            </option>
          ))}
        </select>
      </label>
      <TextField label={t('reziz.designation')} {...form.text('cableDesignation')} maxLength={200} />
      <label>
        {t('description')}
        <textarea {...form.text('cableNote')} maxLength={4000} />
      </label>
    </>
  );
}
