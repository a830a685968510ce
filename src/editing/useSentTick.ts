import { type ChangeEvent, useRef } from 'react';
import type { ServerWrite } from '../core/api/serverWrite.ts';
import type { Version } from '../core/contracts/fields.ts';
import { useReturningFocus } from '../core/ui/useReturningFocus.ts';
import { useSentChoice } from './useSentChoice.ts';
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

/** A tick that is sent at once: the choice shows until the server's state is back. `row` is what stands around the box. */
export function useSentTick({ write, checked, version, disabled, describe }: Options) {
  const sent = useSentChoice<boolean>(write, version);
  const row = useRef<HTMLDivElement>(null);
  const { isPending } = write;
  useReturningFocus(row, isPending);
  const box = {
    type: 'checkbox',
    checked: sent.choice ?? checked,
    disabled: disabled || isPending,
    onChange({ target }: ChangeEvent<HTMLInputElement>) {
      sent.remember(target.checked);
      write.mutate(describe(target.checked, sent.version));
    },
  } as const;
  return { row, box };
}
