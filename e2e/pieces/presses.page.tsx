/*
 * Offers controls that stay, move, vanish or are replaced when pressed, to try out how stray
 * second presses are ignored. The guard is installed once for the page, and the controls know
 * nothing of it. The output line sums up the state, so a test can tell from its text which presses
 * got through.
 */
import { useState } from 'react';
import { ignoreStrayPresses } from '#/shell/strayPresses.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';

ignoreStrayPresses();

/** Controls that stay when pressed, and some that leave their place to others. */
export default function PressesPage() {
  const [cups, setCups] = useState(0);
  const [isTicked, setTicked] = useState(false);
  const [isAsking, setAsking] = useState(false);
  const [isSent, setSent] = useState(false);
  const [note, setNote] = useState('');
  // All rows have the same label, and the rest move up when one goes: after row 3 is removed, row
  // 4 lies where it was, and a second press there would hit it.
  const [rows, setRows] = useState([1, 2, 3, 4, 5, 6, 7, 8, 9]);
  // The keys let React move the same two elements when their order is reversed, instead of making
  // new ones, so a press that has begun on one still belongs to it.
  const moved = [
    <Button key="cups" onClick={() => setCups(cups + 1)}>
      Drink
    </Button>,
    <Checkbox key="bread" label="Bread" checked={isTicked} onChange={setTicked} />,
  ];
  return (
    <main style={{ padding: 24, display: 'grid', gap: 12, justifyItems: 'start' }}>
      <h1>Presses</h1>
      <output>
        {cups} cups, {isAsking ? 'asking' : 'not asking'}, {rows.length} rows
        {isTicked && ', ticked'}
      </output>
      {/* Once it is left, it needs more room, and sorts anew what is below. */}
      <input aria-label="Note" onBlur={({ target }) => setNote(target.value)} />
      {note && <h2>{note}</h2>}
      {note ? moved.toReversed() : moved}
      <Menu trigger={<Button>Menu</Button>}>
        <MenuItem onSelect={() => setRows([])}>Clear</MenuItem>
      </Menu>
      <Button onClick={() => setAsking(true)}>Ask</Button>
      {isAsking && (
        <ConfirmDialog
          title="Remove all?"
          confirmLabel="Yes"
          onConfirm={() => setRows([])}
          onClose={() => setAsking(false)}
        />
      )}
      {isSent ? (
        <Button key="sent" onClick={() => setRows([])}>
          Remove all
        </Button>
      ) : (
        // The answer arrives during the next press.
        <Button onClick={() => addEventListener('pointerup', () => setSent(true), { once: true })}>
          Send
        </Button>
      )}
      {rows.map((row) => (
        <Button key={row} onClick={() => setRows(rows.filter((one) => one !== row))}>
          Remove
        </Button>
      ))}
    </main>
  );
}
