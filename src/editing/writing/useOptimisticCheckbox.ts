import type { ChangeEvent } from 'react';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { useOptimisticChoice } from './useOptimisticChoice.ts';
import type { ServerWriting } from './useServerWrite.ts';

interface Options {
  readonly write: Pick<ServerWriting, 'isPending' | 'isSuccess' | 'mutate'>;
  /** As the server has it. */
  readonly checked: boolean;
  readonly version: Version;
  readonly disabled: boolean;
  /** The write, with the version that it is based on. */
  readonly describe: (isChosen: boolean, version: Version) => ServerWrite;
}

/** The box of a tick that is sent at once: the choice shows until the server's state is back. */
export function useOptimisticCheckbox({ write, checked, version, disabled, describe }: Options) {
  const sent = useOptimisticChoice<boolean>(write, version);
  const { isPending } = write;
  return {
    type: 'checkbox',
    checked: sent.choice ?? checked,
    disabled: disabled && !isPending,
    onChange({ target }: ChangeEvent<HTMLInputElement>) {
      sent.remember(target.checked);
      write.mutate(describe(target.checked, sent.version));
    },
    ...ariaDisabledWhile(isPending),
  } as const;
}
