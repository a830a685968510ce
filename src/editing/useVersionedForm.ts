import { type ChangeEvent, useId, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import type { z } from 'zod';
import type { Version } from '../core/contracts/fields.ts';
import type { TextKey } from '../translations/translate.ts';
import { useTexts } from '../translations/useTexts.ts';
import {
  beginAfterSave,
  changeDraft,
  followRecord,
  hasInput,
  isOutdated,
  type MaybeDraft,
  markAsSent,
  moveDraftOn,
  takeRecord,
} from './formDraft.ts';
import {
  type NumberFields,
  type NumberFormat,
  readFields,
  type TypedFields,
  tidyFields,
  typeFields,
} from './typedFields.ts';

/*
 * The one way to write a form, in a page or a dialog:
 *
 *   const write = useServerWrite('project');
 *   const form = useVersionedForm({
 *     values: { number: kvz.number, latitude: kvz.latitude },
 *     numbers: { latitude: { min: -90, max: 90 } },
 *     version: kvz.version,
 *     contract: KvzUpdateInput,
 *     write,
 *     send: (body, then) => write.mutate(serverWrite<KvzUpdateInput>('PATCH', path, body), then),
 *   });
 *   return (
 *     <VersionedForm form={form}>
 *       <TextField label={t('number')} {...form.text('number')} />
 *       <DecimalField label={t('latitude')} {...form.number('latitude')} />
 *     </VersionedForm>
 *   );
 *
 * Without a `version` it creates something, and is empty again afterwards.
 */

/** How the form's write stands: what the hooks for writes tell. */
export interface FormWrite {
  readonly isPending: boolean;
  readonly isSuccess: boolean;
  readonly error: unknown;
  readonly reset: () => void;
}

interface Options<Values, Numbers, Body> {
  /** As they are stored now, or as something new begins. The fields follow them until somebody types. */
  readonly values: Values;
  /** The fields among them that hold numbers. Nothing is sent while one can't be read. */
  readonly numbers?: Numbers;
  /** The one that the write of these values raises. */
  readonly version?: Version | undefined;
  /** Of the body: the values, numbers as numbers, with the version. */
  readonly contract: z.ZodType<Body, unknown>;
  readonly write: FormWrite;
  /** Starts the write, and hands on what is to follow its success. */
  readonly send: (body: Body, then: { readonly onSuccess: (answer: unknown) => void }) => void;
  readonly onSaved?: ((answer: unknown) => void) | undefined;
  /** Fields that say nothing of the record, such as a reason: they stay when the record is taken anew. */
  readonly keptOnReload?: readonly (keyof TypedFields<Values, Numbers>)[];
}

type NamesOf<Fields, Value> = {
  [Name in keyof Fields]: Fields[Name] extends Value ? Name : never;
}[keyof Fields] &
  string;

const ANY_NUMBER = { min: -Infinity, max: Infinity };

type TextInput = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/**
 * Values, version, contract and marks of a form. It sends the record's current version as long as nobody else has
 * changed its values, else the one that its user began with. Nothing is complained about before the first attempt to
 * send; from then on the marks follow what is typed.
 */
export function useVersionedForm<
  Values extends object,
  Body,
  Numbers extends NumberFields<Values> = Record<never, never>,
>(options: Options<Values, Numbers, Body>) {
  type Fields = TypedFields<Values, Numbers>;
  const { contract, write, send, onSaved, keptOnReload = [] } = options;
  const { locale } = useTexts();
  const key = useId();
  const [stored, setDraft] = useState<MaybeDraft<Fields>>();
  const [wasSent, setWasSent] = useState(false);

  const format: NumberFormat = { limits: { ...options.numbers }, locale };
  const record = { values: typeFields<Values, Numbers>(options.values, format), version: options.version };
  const draft = followRecord(stored, record);
  useLayoutEffect(() => {
    setDraft((current) => (current === stored ? draft : current));
  }, [stored, draft]);

  const { values: baseValues, version } = draft?.base ?? record;
  const values: Fields = { ...baseValues, ...draft?.typed };
  const input = readFields(values, format);
  const isReadable = Object.keys(format.limits).every((name) => input[name] !== 'invalid');
  const result = contract.safeParse(version === undefined ? input : { ...input, version });
  const issues = wasSent && !result.success ? result.error.issues : [];

  const change = (fields: Partial<Fields>) => setDraft((current) => changeDraft(current, record, fields));
  // The names that `text` and `check` take are those of texts and flags.
  const changeOne = (name: string, value: string | boolean) => change({ [name]: value } as Partial<Fields>);
  const isInvalid = (name: PropertyKey) => issues.some(({ path }) => path[0] === name);

  function submit() {
    setWasSent(true);
    if (!isReadable || !result.success || write.isPending) return;
    const saved = tidyFields(values, format);
    setDraft((current) => markAsSent(current, saved));
    send(result.data, {
      onSuccess(answer) {
        // What follows may leave the page, and the guard asks in the same turn.
        flushSync(() => {
          setDraft(beginAfterSave(saved, version));
          setWasSent(false);
        });
        onSaved?.(answer);
      },
    });
  }

  return {
    key,
    values,
    write,
    change,
    submit,
    /** Whether something in it isn't saved. */
    isEdited: hasInput(draft),
    /** Whether a colleague has changed the values since somebody began to type. */
    isOutdated: isOutdated(draft, record),
    isReadable,
    /** The one line under the form; none while nothing is wrong. */
    problem: issues.length === 0 ? undefined : problemOf(issues),
    /** What an input needs: its value, its mark, and the way back. */
    text: (name: NamesOf<Fields, string>) => ({
      name,
      value: values[name],
      'aria-invalid': isInvalid(name),
      onChange: ({ target }: ChangeEvent<TextInput>) => changeOne(name, target.value),
    }),
    /** The same for a `DecimalField`. */
    number: (name: keyof Numbers & keyof Fields & string) => ({
      value: String(values[name]),
      limits: format.limits[name] ?? ANY_NUMBER,
      isInvalid: isInvalid(name),
      onChange: (typed: string) => changeOne(name, typed),
    }),
    check: (name: NamesOf<Fields, boolean>) => ({
      name,
      type: 'checkbox',
      checked: values[name],
      onChange: ({ target }: ChangeEvent<HTMLInputElement>) => changeOne(name, target.checked),
    }),
    /** Takes the record as it is now in place of what is typed. */
    reload() {
      write.reset();
      setWasSent(false);
      setDraft((current) => takeRecord<Fields>(current, record, keptOnReload));
    },
    /**
     * After another write of one's own over the version `from`: the form goes on from the next. Over a colleague's
     * change, too, when its user has been told and wants to replace it.
     */
    moveOn: (from: Version, to = from + 1) => setDraft((current) => moveDraftOn(current, from, to)),
  };
}

/** What the form's element needs of it. */
export interface FormState {
  readonly key: string;
  readonly write: Omit<FormWrite, 'reset'>;
  readonly isEdited: boolean;
  readonly isReadable: boolean;
  readonly problem: TextKey | undefined;
  readonly submit: () => void;
  readonly reload: () => void;
}

function problemOf(issues: readonly z.core.$ZodIssue[]): TextKey {
  const isUnconfirmed = issues.some(({ message }) => message === 'PASSWORDS_DO_NOT_MATCH');
  return isUnconfirmed ? 'errors.PASSWORDS_DO_NOT_MATCH' : 'validation';
}
