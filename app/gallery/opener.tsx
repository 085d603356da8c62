// For exhibits that lie over the page: a button that opens them.
export function opener(open: () => void) {
  return () => (
    <button className="mx-16 h-36 rounded-4 bg-gold px-20 text-14 text-white" onClick={open}>
      Open
    </button>
  );
}
