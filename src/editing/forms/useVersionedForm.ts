import { type ChangeEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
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
  isOutdated,
  type MaybeDraft,
  markAsSent,
  moveDraftOn,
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
 * The one way to write a form, in a page or a dialog:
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
 * Without a `version` it creates something, and shows its first values again afterwards.
 */

/** How the form's write stands: what the hooks for writes tell. */
export interface FormWrite {
  readonly isPending: boolean;
  readonly isSuccess: boolean;
  readonly error: unknown;
  readonly reset: () => void;
}

/** What is to follow the write, once what it changed has been read anew. */
export interface AfterWrite {
  /** Comes first, also once the form is gone. */
  readonly onStored?: (answer: unknown) => void;
  readonly onSuccess: (answer: unknown) => void;
  readonly onError: (error: unknown) => void;
  readonly isCreation: boolean;
  readonly createdName: string | undefined;
  readonly pathOfCreated?: ((answer: unknown) => string) | undefined;
}

/** All that the contract of a form asks for, or would clear by a default. The version comes from the record. */
type NeededValues<Input, Body> = {
  readonly [Name in keyof Input as undefined extends (Input & Body)[Name]
    ? never
    : Exclude<Name, 'version'>]-?: unknown;
};

interface Options<Values, Numbers, Body, Input> {
  /** As they are stored now, or as something new begins. The fields follow them until somebody types. */
  readonly values: Values & NeededValues<Input, Body>;
  /** The fields among them that hold numbers. Nothing is sent while one can't be read. */
  readonly numbers?: Numbers;
  /** The one that the write of these values raises, or that there is none. Left out, the form creates something. */
  readonly version?: Version | 'none' | undefined;
  /** Of the body: the values, numbers as numbers, with the version. */
  readonly contract: z.ZodType<Body, Input>;
  readonly write: FormWrite;
  readonly send: (body: Body, then: AfterWrite) => void;
  readonly onSaved?: ((answer: unknown) => void) | undefined;
  /** What people call what the form has created, and its page, for whoever learns late that it is there. */
  readonly nameOfCreated?: ((saved: TypedFields<Values, Numbers>) => string | undefined) | undefined;
  readonly pathOfCreated?: ((answer: unknown) => string) | undefined;
  /** Whether a second attempt replaces what a colleague has saved, once the first was refused because of it. */
  readonly replacesWhenRepeated?: boolean;
  /**
   * Names what the input is about, so that it outlasts the screen, and a session that ends by itself. Secrets are never
   * kept, nor is a single choice worth it.
   */
  readonly keptAs: string | undefined;
  /** Fields that go with the screen while the others are kept. */
  readonly secrets?: readonly (keyof TypedFields<Values, Numbers>)[];
  /** Fields that say something only together, such as the two of a place: none of them stays beside a colleague's. */
  readonly inseparable?: readonly (keyof TypedFields<Values, Numbers>)[];
}

type NamesOf<Fields, Value> = {
  [Name in keyof Fields]: Fields[Name] extends Value ? Name : never;
}[keyof Fields] &
  string;

const ANY_NUMBER = { min: -Infinity, max: Infinity };

type TextInput = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/**
 * Values, version, contract and marks of a form. It sends the record's current version as long as nobody else has
 * changed its values, else the one that its user began with. Where there is none, nothing is sent over a colleague's
 * change. Nothing is complained about before the first attempt to send; from then on the marks follow what is typed.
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
  const record = { values: typeFields<Values, Numbers>(options.values, format), version: options.version };
  const draft = followRecord(stored, record);
  useLayoutEffect(() => {
    setDraft((current) => (current === stored ? draft : current));
  }, [stored, draft, setDraft]);

  const { values: baseValues, version } = draft?.base ?? record;
  const values: Fields = { ...baseValues, ...draft?.typed };
  const latestValues = useRef(values);
  latestValues.current = values;
  const { isReadable, result } = check(values);
  const issues = wasSent && !result.success ? result.error.issues : [];

  const isRefused = version === 'none' && isOutdated(draft, record);

  const changeCount = useRef(0);
  function change(fields: Partial<Fields>) {
    changeCount.current += 1;
    setDraft((current) => changeDraft(current, record, fields));
  }
  // The names that `text` and `check` take are those of texts and flags.
  const changeOne = (name: string, value: string | boolean) => change({ [name]: value } as Partial<Fields>);
  const isInvalid = (name: PropertyKey) => issues.some(({ path }) => path[0] === name);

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
    // That it was stored may turn out only when its user has gone on typing.
    const findTypedSince = () =>
      changeCount.current === countBefore ? undefined : differenceOf(latestValues.current, values);
    const createdName = options.nameOfCreated?.(saved);
    send(checked.result.data, {
      isCreation: version === undefined,
      createdName,
      pathOfCreated: options.pathOfCreated,
      // Some forms go with what they have saved: it mustn't come back as a draft.
      onStored() {
        // Something else may be typed by then, also in the same form closed and opened again.
        let isAll = true;
        setDraft((current) => {
          isAll = !current || isSameInput(current.typed, sentDraft?.typed);
          return current;
        });
        if (isAll) forgetDraft();
      },
      onSuccess(answer) {
        const typedSince = findTypedSince();
        if (typedSince) {
          // What is typed by now belongs to something that isn't there yet.
          if (version === undefined) {
            return setCreated({ name: createdName, path: options.pathOfCreated?.(answer) });
          }
          const next = changeDraft(beginAfterSave(saved, version), record, typedSince);
          return setDraft(markAsSent(next, saved));
        }
        // What follows may leave the page, and the guard asks in the same turn.
        flushSync(() => {
          setDraft(beginAfterSave(saved, version));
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
    /** For a button that says something itself, such as a decision. */
    submitWith,
    isEdited: hasInput(draft),
    isSaving: write.isPending,
    isSaved: write.isSuccess,
    created,
    canSend: isReadable && !isRefused,
    error: isRefused ? new ApiError(409, 'STALE_WRITE') : write.error,
    // No better input helps against a colleague's change.
    problem: issues.length === 0 || isRefused ? undefined : problemOf(issues),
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
      // The guard of unsaved changes may ask in the same turn.
      flushSync(() => {
        setWasSent(false);
        setCreated(undefined);
        setDraft(undefined);
      });
    },
    /**
     * After another write of one's own that carried this version: the form goes on from the next one, and keeps only what
     * was typed in it.
     */
    moveOn: (sent: Version) => setDraft((current) => moveDraftOn(current, sent)),
  };
}

/** What the form's element needs of it. */
export interface FormState {
  /** Names the form to the guard of unsaved changes. */
  readonly key: string;
  /** Whether something in it isn't saved. */
  readonly isEdited: boolean;
  readonly isSaving: boolean;
  readonly isSaved: boolean;
  readonly created?: CreatedRecord | undefined;
  readonly canSend: boolean;
  readonly error: unknown;
  /** What is wrong with the input. */
  readonly problem?: TextKey | undefined;
  readonly submit: () => void;
  /** Takes the record as it is now, and keeps what its user has changed. */
  readonly reload: () => void;
  /** Takes back what is typed, with whatever went wrong, so that it doesn't return with the form. */
  readonly discard?: () => void;
}

/** Whether a colleague's change came first. */
export function isStaleWrite(error: unknown): boolean {
  return error instanceof ApiError && error.code === 'STALE_WRITE';
}

function useDraft<Fields extends object>(keptAs: string | undefined, secrets: readonly (keyof Fields)[]) {
  const ownKey = useId();
  const passing = useState<MaybeDraft<Fields>>();
  // Stays empty where nothing is to be kept.
  const kept = useKeptInput<MaybeDraft<Fields>>(
    keptAs ?? `${ownKey}/kept`,
    () => undefined,
    hasInput,
    secrets.length > 0 ? (draft) => withoutSecrets(draft, secrets) : undefined,
  );
  const [draft, setDraft] = keptAs === undefined ? passing : kept;
  return [keptAs ?? ownKey, draft, setDraft, kept[3]] as const;
}

function problemOf(issues: readonly z.core.$ZodIssue[]): TextKey {
  const isUnconfirmed = issues.some(({ message }) => message === 'PASSWORDS_DO_NOT_MATCH');
  return isUnconfirmed ? 'errors.PASSWORDS_DO_NOT_MATCH' : 'validation';
}
