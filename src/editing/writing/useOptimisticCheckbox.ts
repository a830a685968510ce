import type { ChangeEvent } from 'react';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { useOptimisticChoice } from './useOptimisticChoice.ts';
import type { ServerWriting } from './useServerWrite.ts';

interface Options {
  readonly write: Pick<ServerWriting, 'isPending' | 'isSuccess' | 'mutate'>;
  /** The state on the server. */
  readonly checked: boolean;
  readonly version: Version;
  readonly disabled: boolean;
  /** Creates the write for a new choice, with the version to send. */
  readonly createWrite: (isChosen: boolean, version: Version) => ServerWrite;
}

/**
 * The attributes of a checkbox that is saved immediately. Shows the new choice until the record has been refetched.
 */
export function useOptimisticCheckbox({ write, checked, version, disabled, createWrite }: Options) {
  const sent = useOptimisticChoice<boolean>(write, version);
  const { isPending } = write;
  return {
    type: 'checkbox',
    checked: sent.choice ?? checked,
    disabled: disabled && !isPending,
    onChange({ target }: ChangeEvent<HTMLInputElement>) {
      sent.remember(target.checked);
      write.mutate(createWrite(target.checked, sent.version));
    },
    ...ariaDisabledWhile(isPending),
  } as const;
}
