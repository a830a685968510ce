import { hashKey } from '@tanstack/react-query';
import { useState } from 'react';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { PopCableInput } from '../../core/contracts/cables.ts';
import { useDraftState } from '../forms/useDraftState.ts';
import { useRezizMutation } from '../writing/useRezizMutation.ts';
import type { WriteCallbacks } from '../writing/useServerWrite.ts';
import { cableListQuery } from './cableQueries.ts';

type Identifiers = Readonly<Record<string, string | undefined>>;

/**
 * The write that lays a new cable. The same input keeps its line identifier until the cable is there, so that no lost
 * answer ever lays a second one; changed input is another cable.
 */
export function useCableCreation<Input extends Partial<PopCableInput>>(projectId: string, path: ApiPath) {
  const [identifiers, setIdentifiers] = useDraftState<Identifiers>(`laying:${path}`, () => ({}));
  const [laid, setLaid] = useState<Input>();
  const write = useRezizMutation();

  function lay(input: Input, then: WriteCallbacks = {}) {
    const key = hashKey([input]);
    const lineIdentifier = input.lineIdentifier ?? identifiers[key] ?? crypto.randomUUID();
    const remember = (identifier?: string) => setIdentifiers((known) => ({ ...known, [key]: identifier }));
    remember(lineIdentifier);
    const search = searchChange(cableListQuery(projectId), (cables) =>
      cables.find((cable) => cable.lineIdentifier === lineIdentifier),
    );
    write.mutate(serverWrite<Input>('POST', path, { ...input, lineIdentifier }, search), {
      ...then,
      onStored(answer) {
        remember();
        then.onStored?.(answer);
      },
      onSuccess(answer) {
        setLaid(input);
        then.onSuccess?.(answer);
      },
    });
  }

  return {
    write,
    lay,
    /** What the last cable was laid with; the form goes on from there. */
    laid,
  };
}
