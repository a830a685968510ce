import { type ChangeEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { readExplanation } from '../../core/contracts/Explanation.ts';
import type { Version } from '../../core/contracts/fields.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { CreatedRecord } from './CreatedNote.tsx';
import {
  acceptRecord,
  beginAfterSave,
  changeDraft,
  differenceOf,
  followRecord,
  hasInput,
  isMoved,
  isOutdated,
  type MaybeDraft,
  markAsSent,
  takeRecord,
  withoutSecrets,
} from './formDraft.ts';
import { isSameInput } from './isSameInput.ts';
import {
  type NumberFields,
  type NumberFormat,
  readFields,
  type TypedFields,
  tidyFields,
  typeFields,
} from './typedFields.ts';
import { useKeptInput } from './useKeptInput.ts';

/*
 * How to write a form, in a page or a dialog:
 *
 *   const write = useServerWrite('project');
 *   const form = useVersionedForm({
 *     values: { number: kvz.number, latitude: kvz.latitude },
 *     numbers: { latitude: { min: -90, max: 90 } },
 *     version: kvz.version,
 *     contract: KvzUpdateInput,
 *     keptAs: `kvz-form:${kvz.id}`,
 *     write,
 *     send(body, then) {
 *       const outcome = searchChange(kvzQuery(kvz));
 *       write.mutate(serverWrite<KvzUpdateInput>('PATCH', path, body, outcome), then);
 *     },
 *   });
 *   return (
 *     <VersionedForm form={form}>
 *       <TextField label={t('number')} {...form.text('number')} />
 *       <DecimalField label={t('latitude')} {...form.number('latitude')} />
 *     </VersionedForm>
 *   );
 *
 * Without a `version`, the form creates a record and then shows its first values again.
 */

/** The state of the form's write, as returned by the hooks for writes. */
export interface FormWrite {
  readonly isPending: boolean;
  readonly isSuccess: boolean;
  readonly error: unknown;
  readonly reset: () => void;
}

/**
 * The callbacks of the form's write, called once the changed data has been refetched, and what is known of a new
 * record.
 */
export interface AfterWrite {
  /** Called first, even if the form has been closed. */
  readonly onStored?: (answer: unknown) => void;
  readonly onSuccess: (answer: unknown) => void;
  readonly onError: (error: unknown) => void;
  readonly isCreation: boolean;
  readonly createdName: string | undefined;
  readonly pathOfCreated?: ((answer: unknown) => string) | undefined;
}

/**
 * All fields that the contract requires, or that it would reset to a default if they were missing. The version is
 * taken from the record.
 */
type NeededValues<Input, Body> = {
  readonly [Name in keyof Input as undefined extends (Input & Body)[Name]
    ? never
    : Exclude<Name, 'version'>]-?: unknown;
};

interface Options<Values, Numbers, Body, Input> {
  /**
   * The values of the stored record, or the first values of a new one. The fields follow them until the user types.
   */
  readonly values: Values & NeededValues<Input, Body>;
  /** The limits of number fields. Nothing is sent while one of these fields is unreadable. */
  readonly numbers?: Numbers;
  /**
   * The version that the write of these values increments; 'none' if the record has no version. If undefined, the
   * form creates a record.
   */
  readonly version?: Version | 'none' | undefined;
  /**
   * Identifies the object to which the input belongs, for records that the office can move, such as the end of a cable.
   * Once the record was moved, nothing is sent until the user has loaded the current data.
   */
  readonly place?: string;
  /** The contract of the request body: the values, with numbers as numbers, and the version. */
  readonly contract: z.ZodType<Body, Input>;
  readonly write: FormWrite;
  readonly send: (body: Body, then: AfterWrite) => void;
  readonly onSaved?: ((answer: unknown) => void) | undefined;
  /**
   * The name of the created record. This and `pathOfCreated`, its page, are shown if the creation only becomes
   * known late.
   */
  readonly nameOfCreated?: ((saved: TypedFields<Values, Numbers>) => string | undefined) | undefined;
  readonly pathOfCreated?: ((answer: unknown) => string) | undefined;
  /** Whether a second attempt replaces a colleague's change, after the first one was refused because of it. */
  readonly replacesWhenRepeated?: boolean;
  /**
   * Names the subject of the input, so that the input is kept when the screen is closed or the session ends.
   * Undefined if the input is secret, or not worth keeping, such as a single choice.
   */
  readonly keptAs: string | undefined;
  /** Fields that are emptied when the screen is closed, while the others are kept. */
  readonly secrets?: readonly (keyof TypedFields<Values, Numbers>)[];
  /**
   * Fields that only make sense together, such as latitude and longitude. A reload never combines the user's value
   * of one with a colleague's value of another.
   */
  readonly inseparable?: readonly (keyof TypedFields<Values, Numbers>)[];
}

type NamesOf<Fields, Value> = {
  [Name in keyof Fields]: Fields[Name] extends Value ? Name : never;
}[keyof Fields] &
  string;

const ANY_NUMBER = { min: -Infinity, max: Infinity };

type TextInput = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/**
 * Holds the values of a form, checks them with the contract, and marks invalid fields after the first attempt to
 * send. Sends the record's current version, or the old one if a colleague has changed the values, so that the
 * server refuses it. Sends nothing if a colleague has changed a record without a version, or moved the record.
 */
export function useVersionedForm<
  Values extends object,
  Body extends object,
  Numbers extends NumberFields<Values> = Record<never, never>,
  Input = unknown,
>(options: Options<Values, Numbers, Body, Input>) {
  type Fields = TypedFields<Values, Numbers>;
  const { contract, write, send, onSaved, keptAs, secrets = [], inseparable = [] } = options;
  const { locale } = useTexts();
  const [key, stored, setDraft, forgetDraft] = useDraft<Fields>(keptAs, secrets);
  const [wasSent, setWasSent] = useState(false);
  const [created, setCreated] = useState<CreatedRecord>();

  const format: NumberFormat = { limits: { ...options.numbers }, locale };
  const record = {
    values: typeFields<Values, Numbers>(options.values, format),
    version: options.version,
    place: options.place,
  };
  const draft = followRecord(stored, record);
  useLayoutEffect(() => {
    setDraft((current) => (current === stored ? draft : current));
  }, [stored, draft, setDraft]);

  const base = draft?.base ?? record;
  const { values: baseValues, version } = base;
  const values: Fields = { ...baseValues, ...draft?.typed };
  const latestValues = useRef(values);
  latestValues.current = values;
  const { isReadable, result } = check(values);
  const issues = wasSent && !result.success ? result.error.issues : [];

  const isRefused = isOutdated(draft, record) && (version === 'none' || isMoved(draft, record));

  const changeCount = useRef(0);
  function change(fields: Partial<Fields>) {
    changeCount.current += 1;
    setDraft((current) => changeDraft(current, record, fields));
  }
  // The types of `text` and `check` only allow names of fields with a matching value.
  const changeOne = (name: string, value: string | boolean) => change({ [name]: value } as Partial<Fields>);
  const isInvalid = (name: string) =>
    issues.some((issue) => issue.path[0] === name || readExplanation(issue)?.fields?.includes(name));

  function check(fields: Fields) {
    const input = readFields(fields, format);
    return {
      isReadable: Object.keys(format.limits).every((name) => input[name] !== 'invalid'),
      result: contract.safeParse(typeof version === 'number' ? { ...input, version } : input),
    };
  }

  function submitWith(told: Partial<Fields>) {
    setWasSent(true);
    const sent = { ...values, ...told };
    const checked = check(sent);
    if (!checked.isReadable || !checked.result.success || isRefused || write.isPending) return;
    const saved = tidyFields(sent, checked.result.data, format);
    let sentDraft: MaybeDraft<Fields>;
    setDraft((current) => {
      sentDraft = markAsSent(current, saved);
      return sentDraft;
    });
    setCreated(undefined);
    const countBefore = changeCount.current;
    // A save can turn out to be stored after the user has continued typing.
    const findTypedSince = () =>
      changeCount.current === countBefore ? undefined : differenceOf(latestValues.current, values);
    const createdName = options.nameOfCreated?.(saved);
    send(checked.result.data, {
      isCreation: version === undefined,
      createdName,
      pathOfCreated: options.pathOfCreated,
      // Some forms close when they have saved. Their input must not be restored as a draft.
      onStored() {
        // By now, the draft may contain other input, even from the same form after it was closed and opened again.
        // Its secrets are empty if the form was closed.
        const sentDrafts = [sentDraft, withoutSecrets<Fields>(sentDraft, secrets)];
        let isAll = true;
        setDraft((current) => {
          isAll = !current || sentDrafts.some((sent) => isSameInput(current.typed, sent?.typed));
          return current;
        });
        if (isAll) forgetDraft();
      },
      onSuccess(answer) {
        const typedSince = findTypedSince();
        if (typedSince) {
          // The new input belongs to a record that doesn't exist yet.
          if (version === undefined) {
            return setCreated({ name: createdName, path: options.pathOfCreated?.(answer) });
          }
          const next = changeDraft(beginAfterSave(saved, base), record, typedSince);
          return setDraft(markAsSent(next, saved));
        }
        // `onSaved` may leave the page, and the guard checks for unsaved changes synchronously.
        flushSync(() => {
          setDraft(beginAfterSave(saved, base));
          setWasSent(false);
        });
        onSaved?.(answer);
      },
      onError(error) {
        if (options.replacesWhenRepeated && isStaleWrite(error)) setDraft(acceptRecord);
      },
    });
  }

  return {
    key,
    values,
    change,
    submit: () => submitWith({}),
    /** For buttons that set values themselves, such as a decision. */
    submitWith,
    isEdited: hasInput(draft),
    typed: draft?.typed,
    isSaving: write.isPending,
    isSaved: write.isSuccess,
    created,
    canSend: isReadable && !isRefused,
    error: isRefused ? new ApiError(409, 'STALE_WRITE') : write.error,
    // After a colleague's change, correcting the input wouldn't help.
    problem: issues.length === 0 || isRefused ? undefined : problemOf(issues),
    /** The attributes of a text input or select. */
    text: (name: NamesOf<Fields, string>) => ({
      name,
      value: values[name],
      'aria-invalid': isInvalid(name),
      onChange: ({ target }: ChangeEvent<TextInput>) => changeOne(name, target.value),
    }),
    /** The attributes of a `DecimalField`. */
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
      'aria-invalid': isInvalid(name),
      onChange: ({ target }: ChangeEvent<HTMLInputElement>) => changeOne(name, target.checked),
    }),
    reload() {
      write.reset();
      setWasSent(false);
      setDraft((current) => takeRecord<Fields>(current, record, inseparable));
    },
    discard() {
      write.reset();
      // The guard may check for unsaved changes synchronously.
      flushSync(() => {
        setWasSent(false);
        setCreated(undefined);
        setDraft(undefined);
      });
    },
  };
}

/** What `VersionedForm` needs to know about a form. */
export interface FormState {
  /** Identifies the form for the guard of unsaved changes. */
  readonly key: string;
  /** Whether the form contains unsaved input. */
  readonly isEdited: boolean;
  /** What the user has typed. Absent if `useKeptInput` already reports it under the same key. */
  readonly typed?: unknown;
  readonly isSaving: boolean;
  readonly isSaved: boolean;
  readonly created?: CreatedRecord | undefined;
  readonly canSend: boolean;
  readonly error: unknown;
  /** The texts that explain what is wrong with the input. */
  readonly problem?: readonly TextKey[] | undefined;
  readonly submit: () => void;
  /** Takes over the current record, but keeps what the user has changed. */
  readonly reload: () => void;
  /** Discards the input and the last error, so that neither is shown when the form is opened again. */
  readonly discard?: () => void;
}

/** Whether the server refused the write because a colleague had changed the record before. */
export function isStaleWrite(error: unknown): boolean {
  return error instanceof ApiError && error.code === 'STALE_WRITE';
}

function useDraft<Fields extends object>(keptAs: string | undefined, secrets: readonly (keyof Fields)[]) {
  const ownKey = useId();
  const passing = useState<MaybeDraft<Fields>>();
  // Stays empty if the input isn't to be kept.
  const kept = useKeptInput<MaybeDraft<Fields>>(
    keptAs ?? `${ownKey}/kept`,
    () => undefined,
    hasInput,
    secrets.length > 0 ? (draft) => withoutSecrets(draft, secrets) : undefined,
  );
  const [draft, setDraft] = keptAs === undefined ? passing : kept;
  return [keptAs ?? ownKey, draft, setDraft, kept[3]] as const;
}

function problemOf(issues: readonly z.core.$ZodIssue[]): readonly TextKey[] {
  return [...new Set(issues.map((issue) => readExplanation(issue)?.text ?? 'validation'))];
}
