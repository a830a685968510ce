import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { AnalysisTopology } from '../../core/contracts/recognition.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { usePagedSearch } from '../../core/ui/usePagedSearch.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { analysisPath } from '../workspace/analysisPath.ts';
import { topologyOptionLabel } from './topologyLabels.ts';

const OWNER_KINDS = ['Muffe', 'Pop', 'Kvz'] as const;

interface Props {
  readonly projectId: string;
  readonly jobId: string;
  readonly kind: string;
  readonly label: string;
  /** The key of the chosen object. Empty if there is none. */
  readonly value: string;
  readonly onChange: (key: string) => void;
  /** Whether the user can also choose the kind of object: closure, POP or cabinet. */
  readonly allowOwner?: boolean;
}

const NodePage = AnalysisTopology.pick({ items: true, total: true });

/** Chooses an object that an analysis has derived. The server searches the objects. */
export function TopologyNodePicker(props: Props) {
  const { projectId, jobId, label, value, onChange, allowOwner = false } = props;
  const { t } = useTexts();
  const [kind, setKind] = useState(props.kind);
  const { asked, controls } = usePagedSearch(t('stage322.search', { object: label }));
  const path = withQuery(joinPaths(analysisPath(projectId, jobId), apiPath`/topology`), {
    section: 'nodes',
    kind,
    ...asked,
  });
  const query = useQuery({
    ...readQuery(queryKeys.derivedTopology(projectId, path), path, NodePage),
    placeholderData: keepPreviousData,
  });
  const { data } = query;
  const nodes = data && { ...data, items: data.items.map((node) => ({ ...node, id: node.key })) };
  return (
    <fieldset className="node-picker">
      <legend className="read-out">{label}</legend>
      {allowOwner && (
        <label>
          {t('topology.ownerType')}
          <select
            value={kind}
            onChange={({ target }) => {
              setKind(target.value);
              controls.onPage(1);
            }}
          >
            {OWNER_KINDS.map((owner) => (
              <option key={owner} value={owner}>
                {t(`topology.kinds.${owner}`)}
              </option>
            ))}
          </select>
        </label>
      )}
      <PagedSelect
        label={label}
        noneLabel={t('topology.choose')}
        query={{ ...query, data: nodes }}
        {...controls}
        value={value}
        onChange={onChange}
        describe={topologyOptionLabel}
        chosenName={cleanLabel(value, t('topology.currentSelection'))}
        isOptional
      />
    </fieldset>
  );
}
