import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import type { PlanCableRole } from '../../core/contracts/enumerations.ts';
import { type FoundObject, FoundObjectPage, type SearchedKind } from '../../core/contracts/objectSearch.ts';
import { isNamedByCable, nameListedRecord } from '../../core/display/nameListedRecord.ts';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { usePagedSearch } from '../../core/ui/usePagedSearch.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { searchByMark } from '../cables/searchByMark.ts';
import { useProjectCables } from '../cables/useProjectCables.ts';

interface Props {
  readonly projectId: string;
  readonly kind: SearchedKind;
  /** Id of the chosen object; empty if none is chosen. */
  readonly value: string;
  readonly onChange: (id: string | null) => void;
  readonly title: string;
  /** This and the next four members limit the search. */
  readonly planId?: string;
  readonly parentId?: string;
  readonly role?: PlanCableRole;
  readonly scope?: 'AVAILABLE' | 'INCLUDED';
  readonly state?: string;
  /** Receives the name of the chosen object, even if the object was chosen earlier. */
  readonly onLabel?: (id: string, label: string) => void;
  readonly disabled?: boolean;
  /** Whether the user must choose an object. */
  readonly required?: boolean;
  readonly isInvalid?: boolean;
}

/** These kinds can only be searched within a parent object, not in a whole project. */
const partKinds: readonly SearchedKind[] = ['EvsCassette', 'EvsPosition'];

/**
 * Selects an object of one kind, which the server searches. The key resets the search if the kind or its limits
 * change.
 */
export function RemoteObjectPicker(props: Props) {
  const { projectId, kind, planId, parentId, role, scope, state } = props;
  const place = [projectId, kind, planId, parentId, role, scope, state];
  return <ObjectChoice key={place.join('/')} {...props} />;
}

function ObjectChoice(props: Props) {
  const { projectId, kind, value, onChange, title, planId, parentId, role, scope, state, onLabel } = props;
  const { disabled = false, required = false, isInvalid = false } = props;
  const { t } = useTexts();
  const { asked, controls } = usePagedSearch(t('stage322.search', { object: title }));
  // The name of an object chosen from the list is known. Only the id of an object chosen elsewhere is sent to the
  // server, so that a choice doesn't reload the list.
  const [chosenId, setChosenId] = useState('');
  const [presetId, setPresetId] = useState(value);
  if (value !== '' && value !== chosenId && value !== presetId) setPresetId(value);
  const waitsForParent = partKinds.includes(kind) && !parentId;
  const cables = useProjectCables(projectId, isNamedByCable(kind));
  const path = withQuery(apiPath`/projects/${projectId}/object-search/${kind}`, {
    ...asked,
    search: isNamedByCable(kind) ? searchByMark(asked.search, cables) : asked.search,
    selectedId: presetId || undefined,
    planId,
    parentId,
    role,
    scope,
    state,
  });
  const query = useQuery({
    ...readQuery(queryKeys.objectSearch(path), path, FoundObjectPage),
    placeholderData: keepPreviousData,
    // Always stale, so that users can choose a record that was just created elsewhere.
    staleTime: 0,
    enabled: !waitsForParent,
  });
  const nameFound = ({ id, label }: FoundObject) => nameListedRecord({ kind, id, label }, title, cables);
  const selected = query.data?.selected?.id === value ? query.data.selected : undefined;
  const tellLabel = useEffectEvent((object: FoundObject) => onLabel?.(object.id, nameFound(object)));
  useEffect(() => {
    if (selected) tellLabel(selected);
  }, [selected]);

  function choose(id: string) {
    const found = query.data?.items.find((item) => item.id === id);
    if (found) onLabel?.(id, nameFound(found));
    setChosenId(id);
    onChange(id || null);
  }

  return (
    <PagedSelect
      label={title}
      query={query}
      {...controls}
      value={value}
      onChange={choose}
      describe={nameFound}
      chosenName={selected && nameFound(selected)}
      isOptional={!required}
      isDisabled={disabled || waitsForParent}
      isInvalid={isInvalid}
    />
  );
}
