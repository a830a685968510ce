import { hashKey } from '@tanstack/react-query';
import { useState } from 'react';
import type { z } from 'zod';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { searchByOwnId } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ListedCable, MuffeCableInput, PopCableInput } from '../../core/contracts/cables.ts';
import { useDraftState } from '../forms/useDraftState.ts';
import { useFibreWrite } from '../writing/useFibreWrite.ts';
import type { WriteCallbacks } from '../writing/useServerWrite.ts';
import { cableListQuery } from './cableQueries.ts';

type CableInput = z.input<typeof MuffeCableInput> | z.input<typeof PopCableInput>;

/** Line identifiers, by the path and input of the creation that uses them. */
type Identifiers = Readonly<Record<string, string>>;

/**
 * Creates cables. A creation keeps its line identifier until the cable is stored, so that a retry after a lost
 * answer can't create a second one. Changed input counts as another cable.
 */
export function useCableCreation<Input extends CableInput>(projectId: string, path: ApiPath) {
  const [identifiers, setIdentifiers] = useDraftState<Identifiers>(`laying:${path}`, () => ({}));
  const [laid, setLaid] = useState<Input>();
  const write = useFibreWrite();

  function forget(isMeant: (identifier: string) => boolean) {
    setIdentifiers((known) =>
      Object.fromEntries(Object.entries(known).filter(([, identifier]) => !isMeant(identifier))),
    );
  }

  /** Pass `to` if the path depends on the cable's ends. */
  function lay(input: Input, then: WriteCallbacks = {}, to = path) {
    const key = hashKey([to, input]);
    const lineIdentifier = identifiers[key] ?? crypto.randomUUID();
    setIdentifiers((known) => ({ ...known, [key]: lineIdentifier }));
    const search = searchByOwnId(
      cableListQuery(projectId),
      (cable) => cable.lineIdentifier === lineIdentifier,
    );
    write.mutate(serverWrite<CableInput>('POST', to, { ...input, lineIdentifier }, search), {
      ...then,
      isCreation: true,
      onStored(answer) {
        forget((identifier) => identifier === lineIdentifier);
        return then.onStored?.(answer);
      },
      onSuccess(answer, isLate) {
        setLaid(input);
        then.onSuccess?.(answer, isLate);
      },
    });
  }

  return {
    write,
    lay,
    /**
     * Call this if the user has seen these cables and wants another one. It then gets a new line identifier, even
     * if the input is the same as for one of them.
     */
    wantAnother: (seen: readonly Pick<ListedCable, 'lineIdentifier'>[]) =>
      forget((identifier) => seen.some(({ lineIdentifier }) => lineIdentifier === identifier)),
    /** The input of the last created cable, which the form keeps for the next one. */
    laid,
  };
}
