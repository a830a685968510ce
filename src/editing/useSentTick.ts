import { type ChangeEvent, useRef, useState } from 'react';
import type { ServerWrite } from '../core/api/serverWrite.ts';
import { useReturningFocus } from '../core/ui/useReturningFocus.ts';
import type { ServerWriting } from './useServerWrite.ts';

interface Options {
  readonly write: Pick<ServerWriting, 'isPending' | 'mutate'>;
  /** As the server has it. */
  readonly checked: boolean;
  readonly disabled: boolean;
  readonly describe: (isChosen: boolean) => ServerWrite;
}

/** A tick that is sent at once: the choice shows until the server's state is back. `row` is what stands around the box. */
export function useSentTick({ write, checked, disabled, describe }: Options) {
  const [chosen, setChosen] = useState(checked);
  const row = useRef<HTMLDivElement>(null);
  const { isPending } = write;
  useReturningFocus(row, isPending);
  const box = {
    type: 'checkbox',
    checked: isPending ? chosen : checked,
    disabled: disabled || isPending,
    onChange({ target }: ChangeEvent<HTMLInputElement>) {
      setChosen(target.checked);
      write.mutate(describe(target.checked));
    },
  } as const;
  return { row, box };
}
