import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { MicroductBundle } from '../../core/contracts/bundles.ts';
import type { LocationType } from '../../core/contracts/enumerations.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ductsQuery } from '../cables/ductsQuery.ts';
import { useDraftState } from '../forms/useDraftState.ts';

interface Props {
  readonly projectId: string;
  /** The object that the ducts run past. */
  readonly node: { readonly type: LocationType; readonly id: string };
  /** Id of the chosen duct. Empty if only its bundle is chosen yet, null if no bundle is chosen. */
  readonly value: string | null;
  readonly onChange: (ductId: string | null) => void;
  /** Names the choice, so that its bundle is kept together with the form's input. */
  readonly keptAs: string;
  /** Whether the form can be sent without a bundle. */
  readonly isOptional?: boolean;
}

/** Selects a microduct: first its bundle, then the duct in it. The key resets the search if the object changes. */
export function BundleDuctPicker(props: Props) {
  return <BundleChoice key={props.node.id} {...props} />;
}

const BundlePage = pageOf(MicroductBundle);
const placeParameters = { SCHACHT: 'schachtId', POP: 'popId', KVZ: 'kvzId' } as const;

function BundleChoice({ projectId, node, value, onChange, keptAs, isOptional = false }: Props) {
  const { t, locale } = useTexts();
  const [search, setSearch] = useState('');
  const [page, setPage] = useState(1);
  const [lastBundleId, setLastBundleId] = useDraftState(`${keptAs}/bundle`, () => '');
  const bundleId = value === null ? '' : lastBundleId;
  const bundles = useQuery({
    ...readQuery(
      queryKeys.reziz('bundles', projectId, node.id, search, page),
      withQuery(apiPath`/projects/${projectId}/bundles`, {
        [placeParameters[node.type]]: node.id,
        search,
        page,
      }),
      BundlePage,
    ),
    placeholderData: keepPreviousData,
  });
  return (
    <>
      <PagedSelect
        label={t('reziz.bundle')}
        isOptional={isOptional}
        query={bundles}
        page={page}
        onPage={setPage}
        search={{
          label: t('reziz.bundleSearch'),
          value: search,
          onChange(text) {
            setSearch(text);
            setPage(1);
          },
        }}
        value={bundleId}
        onChange={(id) => {
          setLastBundleId(id);
          onChange(id === '' ? null : '');
        }}
        describe={({ id, designation, ductCount, diameter }) =>
          `${designation} · ${ductCount} × ${formatReading(diameter, locale)} mm · ${id.slice(0, 8)}`
        }
      />
      {bundleId && (
        <DuctChoice
          key={bundleId}
          projectId={projectId}
          bundleId={bundleId}
          value={value ?? ''}
          onChange={onChange}
        />
      )}
    </>
  );
}

interface DuctProps {
  readonly projectId: string;
  readonly bundleId: string;
  readonly value: string;
  readonly onChange: (ductId: string) => void;
}

function DuctChoice({ projectId, bundleId, value, onChange }: DuctProps) {
  const { t, locale } = useTexts();
  const [page, setPage] = useState(1);
  const ducts = useQuery({
    ...ductsQuery(projectId, bundleId, page),
    placeholderData: keepPreviousData,
  });
  return (
    <PagedSelect
      label={t('reziz.duct')}
      query={ducts}
      page={page}
      onPage={setPage}
      value={value}
      onChange={onChange}
      describe={({ number, color, identifier, diameter }) =>
        [
          number,
          [t(`reziz.colors.${color}`), identifier].filter(Boolean).join(' '),
          `${formatReading(diameter, locale)} mm`,
        ].join(' · ')
      }
    />
  );
}
