import { apiPath } from '../../core/api/apiPath.ts';
import { searchNew } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { type CassetteReceipt, ReceiptInput } from '../../core/contracts/materials.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import type { StockQuery } from './useNewDrum.ts';
import { useOpenAddition } from './useOpenAddition.ts';

export type NewReceipt = ReturnType<typeof useNewReceipt>;

const QUANTITY: DecimalLimits = { min: 1, max: 100_000, places: 0 };

/** The form for received cassettes. Keeps the input while it is closed. */
export function useNewReceipt(query: StockQuery, user: User) {
  const write = useServerWrite('stock');
  const form = useVersionedForm({
    values: { quantity: null, note: '' },
    numbers: { quantity: QUANTITY },
    contract: ReceiptInput,
    keptAs: 'new-receipt',
    write,
    send({ quantity, note }, then) {
      const receipt = { quantity, note: note?.trim() || null };
      const path = apiPath`/materials/cassettes/receipts`;
      write.mutate(
        serverWrite<ReceiptInput>('POST', path, receipt, searchReceipt(query, receipt, user)),
        then,
      );
    },
    nameOfCreated: ({ quantity }) => `+${quantity}`,
    onSaved: () => setIsOpen(false),
  });
  const [isOpen, setIsOpen] = useOpenAddition(form);
  // Hides "saved" when another action on the page is refused.
  const forgetSaved = () => write.isSuccess && write.reset();
  return { isOpen, setIsOpen, forgetSaved, form };
}

/**
 * If the answer was lost, the new receipt is recognized by its values and its author, since colleagues often record
 * the same quantity.
 */
function searchReceipt(query: StockQuery, typed: ReceiptInput, user: User) {
  const isOwn = ({ createdBy }: CassetteReceipt) =>
    createdBy?.id ? createdBy.id === user.id : createdBy?.name === user.name;
  return searchNew(
    query,
    ({ cassettes }) => cassettes.receipts,
    (receipt) => receipt.quantity === typed.quantity && receipt.note === typed.note && isOwn(receipt),
  );
}
