import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { MuffeChecklistCode } from '../../core/contracts/enumerations.ts';
import type { ChecklistItemInput } from '../../core/contracts/kvz.ts';
import type { MuffeChecklistItem, MuffeDetail } from '../../core/contracts/muffe.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useOpenLines } from '../../core/ui/useOpenLines.ts';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { useNavigateToComments } from '../../editing/comments/useNavigateToComments.ts';
import { HouseDropPanel } from '../../editing/HouseDropPanel.tsx';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ToggleSaveCheckbox } from '../ToggleSaveCheckbox.tsx';
import { MuffeCableLengths } from './MuffeCableLengths.tsx';
import { MuffeCassettes } from './MuffeCassettes.tsx';
import { muffePath } from './muffePath.ts';
import { nameMuffeItem } from './nameMuffeItem.ts';
import { muffeQuery } from './useMuffe.ts';

/** The open checklist items of a closure, and a folded list of the completed ones. */
export function MuffeChecklist({ muffe }: { readonly muffe: MuffeDetail }) {
  const { t } = useTexts();
  const { checklist } = muffe;
  const { isOpen, hold } = useOpenLines(checklist, muffe.id);
  const open = checklist.filter(isOpen);
  const done = checklist.filter((item) => !isOpen(item));

  const drawRows = (rows: readonly MuffeChecklistItem[]) => (
    <ul className="rows">
      {rows.map((item) => (
        <ChecklistRow key={item.id} muffe={muffe} item={item} onChange={() => hold(item.id)} />
      ))}
    </ul>
  );
  return (
    <>
      <section className="panel">
        <h2>{t('installationChecklist')}</h2>
        {open.length > 0 && drawRows(open)}
        <MuffeCableLengths muffe={muffe} />
        <MuffeCassettes muffe={muffe} />
      </section>
      {done.length > 0 && (
        <CollapsibleSection title={t('remaining.completed')}>{drawRows(done)}</CollapsibleSection>
      )}
      {muffe.isHouseDistribution && <HouseDrops muffe={muffe} />}
    </>
  );
}

function HouseDrops({ muffe }: { readonly muffe: MuffeDetail }) {
  const cables = useCablesAt(muffe.projectId, { type: 'MUFFE', id: muffe.id });
  return <HouseDropPanel note={muffe.schacht.note} drops={muffe.houseDropDocumentation} cables={cables} />;
}

interface RowProps {
  readonly muffe: MuffeDetail;
  readonly item: MuffeChecklistItem;
  readonly onChange: () => void;
}

function ChecklistRow({ muffe, item, onChange }: RowProps) {
  const comment = useNavigateToComments('Muffe', muffe);
  const { code, completed, updatedBy, updatedAt } = item;
  const label = nameMuffeItem(muffe, code);
  const isKnown = MuffeChecklistCode.safeParse(code).success;
  const path = joinPaths(muffePath(muffe), apiPath`/checklist/${code}`);
  const outcome = searchChange(muffeQuery(muffe), (now) => now.checklist.find(({ id }) => id === item.id));
  return (
    <li onChange={onChange}>
      <ToggleSaveCheckbox
        label={label}
        checked={completed}
        version={item.version}
        disabled={!isKnown}
        createWrite={(completed, version) =>
          serverWrite<ChecklistItemInput>('PATCH', path, { completed, version }, outcome)
        }
        person={updatedBy}
        date={updatedAt}
      />
      {isKnown && (
        <PhotoQuickAdd
          projectId={muffe.projectId}
          objectId={muffe.id}
          kind="Muffe"
          type="MUFFE_CHECKLIST"
          code={code}
          label={label}
          onComment={() => comment({ value: `checklist:${code}`, label })}
        />
      )}
    </li>
  );
}
