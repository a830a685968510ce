import { type ChangeEvent, type FormEvent, useState } from 'react';
import type { z } from 'zod';
import type { TextKey } from '../../translations/translate.ts';

type Fields = Readonly<Record<string, string>>;
type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/**
 * The texts of a form whose body has a contract. Nothing is complained about before the first attempt to send; from
 * then on the marks follow what is typed. The first values count, however often others are given.
 */
export function useValidatedForm<Values extends Fields, Body>(
  contract: z.ZodType<Body, unknown>,
  firstValues: Values,
) {
  const [startValues, setStartValues] = useState(firstValues);
  const [values, setValues] = useState(startValues);
  const [wasSent, setWasSent] = useState(false);
  const result = contract.safeParse(values);
  const issues = wasSent && !result.success ? result.error.issues : [];
  const issueOf = (name: keyof Values) => issues.find(({ path }) => path[0] === name);
  const change = (name: keyof Values, value: string) =>
    setValues((current) => ({ ...current, [name]: value }));

  return {
    values,
    /** Whether it holds what isn't saved. */
    isEdited: Object.keys(values).some((name) => values[name] !== startValues[name]),
    /** What an input needs: its value, its mark, and the way back. */
    bind: (name: keyof Values & string) => ({
      name,
      value: values[name],
      'aria-invalid': issueOf(name) !== undefined,
      onChange: ({ target }: ChangeEvent<Field>) => change(name, target.value),
    }),
    change,
    /** The one line under the form; none while nothing is wrong. */
    problem: issues.length === 0 ? undefined : problemOf(issueOf('confirmPassword')),
    submit: (send: (body: Body) => void) => (event: FormEvent) => {
      event.preventDefault();
      setWasSent(true);
      if (result.success) send(result.data);
    },
    /** After a save that leaves the form open. */
    markSaved: () => setStartValues(values),
    reset() {
      setValues(startValues);
      setWasSent(false);
    },
  };
}

function problemOf(confirmation: z.core.$ZodIssue | undefined): TextKey {
  return confirmation?.message === 'PASSWORDS_DO_NOT_MATCH' ? 'errors.PASSWORDS_DO_NOT_MATCH' : 'validation';
}
