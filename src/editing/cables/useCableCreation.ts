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

/** By all that was said of the cable. */
type Identifiers = Readonly<Record<string, string>>;

/**
 * The write that lays a new cable. The same input keeps its line identifier until the cable is there, so that no lost
 * answer ever lays a second one; changed input is another cable.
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

  /** `to` is another path, where that depends on the cable's ends. */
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
    /** Whoever sees these cables and wants another one doesn't mean any of them. */
    wantAnother: (seen: readonly Pick<ListedCable, 'lineIdentifier'>[]) =>
      forget((identifier) => seen.some(({ lineIdentifier }) => lineIdentifier === identifier)),
    /** What the last cable was laid with; the form goes on from there. */
    laid,
  };
}
