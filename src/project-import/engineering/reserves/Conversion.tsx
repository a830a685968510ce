/*
 * Shows the form for turning a reserve into an active splice. The sheet of the reserve decides
 * which fields appear: an incoming cable and its HK-Bd for "SpliceMap", otherwise an EVS number, a
 * cassette and a position. The component holds no input itself. Each edit goes to the parent
 * through `onEdit`, and the new value comes back in `fields`.
 */
import type { EngineeringCable, EngineeringReserve } from '../../../core/contracts/engineeringWorkspace.ts';
import { PositionCode } from '../../../core/contracts/enumerations.ts';
import { CassetteNumber } from '../../../core/contracts/importModel.ts';
import { DecimalField } from '../../../core/ui/DecimalField.tsx';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { useFocusOnMount } from '../../../core/ui/useFocusOnMount.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { CableSelect } from '../../shared/CableSelect.tsx';
import { hkBdLimits } from '../../shared/hkBdLimits.ts';
import { type ConversionFields, evsLimits, sheetOf } from './describeReserve.ts';
import { describeTube } from './ReserveList.tsx';

interface Props {
  readonly reserve: EngineeringReserve;
  /**
   * Offered as the incoming cable, which is asked for only if the reserve is on "SpliceMap".
   */
  readonly cables: readonly EngineeringCable[];
  /**
   * Holds the values for both variants of the form, including those that the current reserve
   * doesn't show.
   */
  readonly fields: ConversionFields;
  /**
   * Receives just the member that changed, so the parent has to merge it into the other fields
   * rather than replace them.
   */
  readonly onEdit: (change: Partial<ConversionFields>) => void;
  /**
   * Decided by the parent; while it is false, the button that checks the impact is disabled, but
   * cancelling still works.
   */
  readonly canCheck: boolean;
  /** Whether the impact is shown, which has its own button to save. */
  readonly isChecked: boolean;
  readonly onCheck: () => void;
  readonly onCancel: () => void;
}

/** Fields for what a reserve is spliced onto. */
export function Conversion({
  reserve,
  cables,
  fields,
  onEdit,
  canCheck,
  isChecked,
  onCheck,
  onCancel,
}: Props) {
  const { t } = useTexts();
  // The key on the heading makes React mount it anew when another reserve is chosen, while the
  // fields around it aren't tied to the reserve's id. A select delivers text, so choosing cassette
  // "2" is first converted to the number 2 and then parsed. `parse` throws on a value outside the
  // schema, so each cassette offered in the list must be one that `CassetteNumber` accepts. Once
  // the impact is shown, the check button loses its primary style, as saving is then the main
  // action.
  return (
    <section className="import-conversion">
      <ConversionHeading key={reserve.id} reserve={reserve} />
      <div className="import-conversion-fields">
        {sheetOf(reserve) === 'SpliceMap' ? (
          <>
            <CableSelect
              label={t('projectImport.engineering.fields.incomingCable')}
              value={fields.incomingCableId}
              cables={cables.map(({ id, designation }) => ({ id, label: designation }))}
              onChange={(incomingCableId) => onEdit({ incomingCableId })}
            />
            <DecimalField
              label="HK-Bd"
              limits={hkBdLimits}
              value={fields.incomingHkBd}
              onChange={(incomingHkBd) => onEdit({ incomingHkBd })}
            />
          </>
        ) : (
          <>
            <DecimalField
              label="EVS"
              limits={evsLimits}
              value={fields.evsNumber}
              onChange={(evsNumber) => onEdit({ evsNumber })}
            />
            <label>
              {t('projectImport.engineering.fields.cassette')}
              <select
                value={fields.cassetteNumber}
                onChange={({ target }) =>
                  onEdit({ cassetteNumber: CassetteNumber.parse(Number(target.value)) })
                }
              >
                {[1, 2, 3].map((cassette) => (
                  <option key={cassette}>{cassette}</option>
                ))}
              </select>
            </label>
            <label>
              {t('projectImport.engineering.fields.position')}
              <select
                value={fields.positionCode}
                onChange={({ target }) => onEdit({ positionCode: PositionCode.parse(target.value) })}
              >
                {PositionCode.options.map((position) => (
                  <option key={position}>{position}</option>
                ))}
              </select>
            </label>
          </>
        )}
      </div>
      <div className="actions">
        <RunButton className={isChecked ? undefined : 'primary'} disabled={!canCheck} onClick={onCheck}>
          {t('projectImport.engineering.actions.checkImpact')}
        </RunButton>
        <button type="button" onClick={onCancel}>
          {t('projectImport.engineering.actions.cancel')}
        </button>
      </div>
    </section>
  );
}

/** Mounted again for each chosen reserve, so that the heading gets the focus and scrolls into view. */
function ConversionHeading({ reserve }: Pick<Props, 'reserve'>) {
  const { t } = useTexts();
  // A heading can't receive the focus by default. The tabIndex of -1 lets code focus it without
  // adding it to the Tab order.
  return (
    <div>
      <h4 ref={useFocusOnMount<HTMLHeadingElement>()} tabIndex={-1}>
        {t('projectImport.engineering.editors.convertReserveHeading')}
      </h4>
      <p>
        <b>{reserve.objectLabel}</b> · {describeTube(reserve)}
      </p>
    </div>
  );
}
