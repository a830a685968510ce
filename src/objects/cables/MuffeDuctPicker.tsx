import { useQuery } from '@tanstack/react-query';
import type { ComponentProps } from 'react';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { Muffe } from '../../core/contracts/muffe.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { BundleDuctPicker } from '../../editing/pickers/BundleDuctPicker.tsx';
import { muffePath } from '../muffe/muffePath.ts';

interface Props extends Omit<ComponentProps<typeof BundleDuctPicker>, 'node'> {
  readonly muffeId: string;
}

const PlacedMuffe = Muffe.pick({ schachtId: true });

/**
 * Selects a duct at a closure of which only the id is known. Looks up its manhole first, since ducts are recorded
 * at manholes, not at closures.
 */
export function MuffeDuctPicker({ muffeId, ...picker }: Props) {
  const { projectId } = picker;
  const muffe = useQuery(
    readQuery(queryKeys.reziz('endpoint', muffeId), muffePath({ projectId, id: muffeId }), PlacedMuffe),
  );
  if (!muffe.data) return <QueryState query={muffe} />;
  const node = { type: 'SCHACHT', id: muffe.data.schachtId } as const;
  return <BundleDuctPicker key={muffeId} node={node} {...picker} />;
}
