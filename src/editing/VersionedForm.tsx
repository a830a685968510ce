import { type ComponentProps, useLayoutEffect, useRef, useState } from 'react';
import type { Version } from '../core/contracts/fields.ts';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { useReturningFocus } from '../core/ui/useReturningFocus.ts';

interface Props extends Omit<ComponentProps<'form'>, 'ref'> {
  /** The record's current one. */
  readonly version: Version;
  readonly mutation: { readonly status: 'idle' | 'pending' | 'success' | 'error' };
}

/**
 * A form that remembers which version of the record its user began with, however often the record is read anew:
 * `startedVersion` gives it to the submit handler, and the server refuses to overwrite what came since.
 */
export function VersionedForm({ version, mutation, onFocusCapture, onInput, ...attributes }: Props) {
  const form = useRef<HTMLFormElement>(null);
  const [key] = useState(() => crypto.randomUUID());
  const [startedAt, setStartedAt] = useState<Version>();
  const [isDirty, setIsDirty] = useState(false);
  const isSaving = mutation.status === 'pending';
  useDirtyFlag(key, isDirty);
  useReturningFocus(form, isSaving);

  // Runs after the focus has returned, which is no new beginning.
  useLayoutEffect(() => {
    if (mutation.status !== 'success') return;
    setStartedAt(undefined);
    setIsDirty(false);
  }, [mutation.status]);

  const start = () => setStartedAt((started) => started ?? version);

  return (
    <form
      {...attributes}
      ref={form}
      data-version={startedAt}
      inert={isSaving}
      aria-busy={isSaving}
      onFocusCapture={(event) => {
        start();
        onFocusCapture?.(event);
      }}
      onInput={(event) => {
        // After a save the focus is still there.
        start();
        setIsDirty(true);
        onInput?.(event);
      }}
    />
  );
}
