import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import type { PlanCableRole } from '../core/contracts/enumerations.ts';
import { FoundObjectPage, type SearchedKind } from '../core/contracts/objectSearch.ts';
import { PagedSelect } from '../core/ui/PagedSelect.tsx';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly kind: SearchedKind;
  /** Of the chosen object; empty for none. */
  readonly value: string;
  readonly onChange: (id: string | null) => void;
  readonly title: string;
  /** What the search is limited to. */
  readonly planId?: string;
  readonly parentId?: string;
  readonly role?: PlanCableRole;
  readonly scope?: 'AVAILABLE' | 'INCLUDED';
  readonly state?: string;
  /** Tells how the chosen object is called, also one that was chosen before. */
  readonly onLabel?: (id: string, label: string) => void;
  readonly disabled?: boolean;
}

/** The choice of one object of a kind, searched at the server. */
export function RemoteObjectPicker(props: Props) {
  const { projectId, kind, value, onChange, title, planId, parentId, role, scope, state, onLabel } = props;
  const { t } = useTexts();
  const [search, setSearch] = useState('');
  const [page, setPage] = useState(1);
  const path = withQuery(apiPath`/projects/${projectId}/object-search/${kind}`, {
    search,
    page,
    selectedId: value || undefined,
    planId,
    parentId,
    role,
    scope,
    state,
  });
  const query = useQuery({
    ...readQuery(queryKeys.objectSearch(path), path, FoundObjectPage),
    placeholderData: keepPreviousData,
  });
  return (
    <PagedSelect
      label={title}
      query={query}
      page={page}
      onPage={setPage}
      search={{
        label: t('stage322.search', { object: title }),
        value: search,
        onChange(text) {
          setSearch(text);
          setPage(1);
        },
      }}
      value={value}
      onChange={(id) => {
        const label = query.data?.items.find((item) => item.id === id)?.label;
        if (label !== undefined) onLabel?.(id, label);
        onChange(id || null);
      }}
      describe={({ label }) => label}
      chosenName={query.data?.selected?.label}
    />
  );
}
