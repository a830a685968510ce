import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../../core/api/apiPath.ts';
import { queryKeys } from '../../../core/api/queryKeys.ts';
import { readQuery } from '../../../core/api/readQuery.ts';
import { pageOf } from '../../../core/contracts/fields.ts';
import { Kvz } from '../../../core/contracts/kvz.ts';
import { Muffe } from '../../../core/contracts/muffe.ts';
import { joinMuffe } from '../../../core/display/joinMuffe.ts';
import { PagedSelect } from '../../../core/ui/PagedSelect.tsx';
import { chosenObjectQuery } from '../../../editing/pickers/chosenObjectQuery.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { nameTarget } from './nameTarget.ts';

interface Props {
  readonly muffe: Pick<Muffe, 'projectId' | 'id'>;
  /** Also use the type as the component's `key`, since search and page belong to the list of one type. */
  readonly type: keyof typeof lists;
  /** Empty if nothing is selected. */
  readonly value: string;
  readonly onChange: (targetId: string) => void;
}

/** Selects the object that a closure is connected to. The list doesn't contain the closure itself. */
export function TargetSelect({ muffe: { projectId, id: muffeId }, type, value, onChange }: Props) {
  const { t } = useTexts();
  const [search, setSearch] = useState('');
  const [page, setPage] = useState(1);
  // The form may be restored with an object that is on another page, so the object's name is fetched separately.
  const [keptId] = useState(value);
  const kept = useQuery(chosenObjectQuery(projectId, type === 'KVZ' ? 'Kvz' : 'Muffe', keptId));
  const { section, contract } = lists[type];
  const path = withQuery(apiPath`/projects/${projectId}/${section}`, { search, page });
  const targets = useQuery({
    ...readQuery(queryKeys.targets(type, projectId, path), path, contract),
    placeholderData: keepPreviousData,
    select: ({ items, total }) => ({ total, items: items.filter(({ id }) => id !== muffeId) }),
  });

  /** Clears the selection, since the new list may not contain the selected object. */
  function show(nextSearch: string, nextPage: number) {
    setSearch(nextSearch);
    setPage(nextPage);
    onChange('');
  }

  return (
    <PagedSelect
      label={t('network.targetObject')}
      noneLabel={t('network.chooseTarget')}
      query={targets}
      search={{
        label: t('network.searchTarget'),
        value: search,
        onChange: (next) => show(next, 1),
      }}
      page={page}
      onPage={(next) => show(search, next)}
      value={value}
      onChange={onChange}
      describe={({ name }) => name}
      chosenName={value === keptId ? kept.data?.selected?.label : undefined}
    />
  );
}

const lists = {
  KVZ: {
    section: 'kvz',
    contract: pageOf(
      Kvz.transform(({ id, number, address }) => ({
        id,
        name: nameTarget({ type: 'KVZ', label: number, address }),
      })),
    ),
  },
  MUFFE: {
    section: 'muffen',
    contract: pageOf(
      Muffe.transform(({ id, designation, schacht: { number, address } }) => ({
        id,
        name: nameTarget({ type: 'MUFFE', label: joinMuffe(number, designation), address }),
      })),
    ),
  },
};
