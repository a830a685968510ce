import { ArrowLeft } from 'lucide-react';
import type { Ref } from 'react';
import type { PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type Proposal, swapFeederTube, type TrunkTube } from './hkMapping.ts';
import type { TubeIndex } from './indexWorkspace.ts';

interface Props {
  readonly heading: Ref<HTMLHeadingElement>;
  readonly proposal: Proposal;
  readonly trunk: PlanningCable;
  readonly feeder: PlanningCable;
  readonly trunkTubes: readonly TrunkTube[];
  /** The feeder's tubes that can be spliced. */
  readonly feederTubes: readonly PlanningTube[];
  readonly reserved: ReadonlySet<string>;
  readonly tubes: TubeIndex;
  /** Called with undefined to discard the proposal and return to the selection. */
  readonly onChange: (proposal: Proposal | undefined) => void;
  readonly onConfirm: (proposal: Proposal) => void;
}

/** Shows which tube of the feeder each selected trunk tube gets. The user can swap them before confirming. */
export function HkProposal(props: Props) {
  const { heading, proposal, trunk, feeder, trunkTubes, feederTubes, reserved, tubes, onChange, onConfirm } =
    props;
  const { t } = useTexts();
  const free = new Set(trunkTubes.filter(({ canBeTaken }) => canBeTaken).map(({ tube }) => tube.id));
  for (const { id } of feederTubes) free.add(id);
  const isValid = proposal.size > 0 && [...proposal].flat().every((id) => free.has(id));
  return (
    <>
      <h4 ref={heading} tabIndex={-1}>
        {t('bulkMuffe.review')}
      </h4>
      <p className="soft">{t('bulkMuffe.proposalHint')}</p>
      <ul className="hk-proposal">
        {[...proposal].map(([trunkTubeId, feederTubeId]) => {
          const name = nameTube(tubes.byId.get(trunkTubeId)?.number ?? '?', trunk);
          return (
            <li key={trunkTubeId}>
              <b>{name}</b>
              <ArrowLeft size={18} aria-hidden />
              <select
                aria-label={`${name} · ${t('bulkMuffe.cabinetBd')}`}
                value={feederTubeId}
                onChange={({ target }) => onChange(swapFeederTube(proposal, trunkTubeId, target.value))}
              >
                {!free.has(feederTubeId) && (
                  <option value={feederTubeId}>
                    {nameTube(tubes.byId.get(feederTubeId)?.number ?? '?', feeder)}
                  </option>
                )}
                {feederTubes.map((feederTube) => (
                  <option key={feederTube.id} value={feederTube.id}>
                    {[
                      nameTube(feederTube.number, feeder),
                      reserved.has(feederTube.id) && t('manualPlanning.states.RESERVE'),
                    ]
                      .filter(Boolean)
                      .join(' · ')}
                  </option>
                ))}
              </select>
            </li>
          );
        })}
      </ul>
      {!isValid && <p role="alert">{t('bulkMuffe.changed')}</p>}
      <div className="actions">
        <button type="button" onClick={() => onChange(undefined)}>
          <ArrowLeft size={20} aria-hidden />
          {t('bulkMuffe.choose')}
        </button>
        <button type="button" className="primary" disabled={!isValid} onClick={() => onConfirm(proposal)}>
          {t('bulkMuffe.confirm')}
        </button>
      </div>
    </>
  );
}
