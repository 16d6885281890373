/**
 * Draws what the person holds, as SVG fragments on the 360 by 450 canvas of the photo. The entries
 * are functions because the skin colour differs from person to person; the rest of each drawing is
 * fixed. Later shapes cover earlier ones, so each entry adds its hands last. The stems of a bunch
 * bend to one shared point, (180, 430), wherever the flower heads sit.
 */
const flower = (x: number, y: number, fill: string) =>
  `<path d="M${x} ${y}Q${x} ${y + 40} 180 430" stroke="#7fa36b" stroke-width="4" fill="none"/><g fill="${fill}">${[
    0, 72, 144, 216, 288,
  ]
    .map(
      (turn) => `<ellipse transform="translate(${x} ${y}) rotate(${turn})" cx="0" cy="-11" rx="8" ry="11"/>`,
    )
    .join('')}</g><circle cx="${x}" cy="${y}" r="6.5" fill="#fbd24e"/>`
/**
 * left and right are the middles of the hands. A thing gripped by its sides passes its own edges,
 * such as 118 and 242 for the camera, which starts at 118 and is 124 wide.
 */
const hands = (skin: string, left: number, right: number, y: number) =>
  `<circle cx="${left}" cy="${y}" r="15" fill="${skin}"/><circle cx="${right}" cy="${y}" r="15" fill="${skin}"/>`

/** In front of the chest, with the hands that hold it. */
export const HELD_THINGS = {
  // Only the sheet is tilted, around (180, 392). The hands stand outside that group and stay
  // level; with a radius of 15 they still cover the edges, which the tilt moves by about 3 there.
  papers: (skin: string) =>
    `<g transform="rotate(-6 180 392)"><rect x="134" y="344" width="92" height="116" rx="7" fill="#fffdf8"/><path d="M150 368h60M150 386h60M150 404h40" stroke="#cdbfae" stroke-width="5" stroke-linecap="round"/></g>${hands(skin, 134, 226, 420)}`,
  // The filling is a whole ellipse around y 372. The bowl starts at that height with the same
  // width, 122 to 238, and hides the lower half.
  bowl: (skin: string) =>
    `<path d="M160 352c-8-12 8-18 0-32M182 348c-8-12 8-18 0-32M204 352c-8-12 8-18 0-32" stroke="#fff" stroke-width="5" fill="none" stroke-linecap="round" opacity=".75"/><ellipse cx="180" cy="372" rx="58" ry="13" fill="#f6d38a"/><path d="M140 370q14-9 28 0t28 0 24 0" stroke="#e8a94f" stroke-width="4" fill="none"/><path d="M122 372h116c0 44-24 62-58 62s-58-18-58-62z" fill="#5f7d95"/><path d="M126 390h108" stroke="#cfe0ee" stroke-width="5"/>${hands(skin, 126, 234, 412)}`,
  book: (skin: string) =>
    `<path d="M180 362c-18-14-44-16-66-10v76c22-6 48-4 66 10 18-14 44-16 66-10v-76c-22-6-48-4-66 10z" fill="#c9705c"/><path d="M180 362c-18-12-42-14-60-9v66c20-5 42-3 60 9 18-12 40-14 60-9v-66c-18-5-42-3-60 9z" fill="#fffaf0"/><path d="M180 362v66" stroke="#e2d3bd" stroke-width="3"/>${hands(skin, 116, 244, 416)}`,
  // The head reaches down to 396 and the body begins at 378; both have the same fill, so the
  // overlap shows no seam.
  cat: (skin: string) =>
    `<path d="M136 450c-4-50 14-72 44-72s48 22 44 72z" fill="#f0b678"/><path d="M146 352l6-30 22 16h14l22-16 6 30c8 30-12 44-35 44s-43-14-35-44z" fill="#f0b678"/><path d="M174 340v12M181 338v14M188 340v12" stroke="#d48f4e" stroke-width="4" stroke-linecap="round"/><path d="M160 362q5 5 10 0M192 362q5 5 10 0M175 374q6 6 12 0" fill="none" stroke="#3c2a24" stroke-width="3" stroke-linecap="round"/>${hands(skin, 136, 226, 424)}`,
  // The strap ends at y 372, ten below the top of the camera, which is painted afterwards and
  // hides the ends.
  camera: (skin: string) =>
    `<path d="M118 300C120 340 124 360 130 372M242 300C240 340 236 360 230 372" stroke="#6b4736" stroke-width="6" fill="none"/><rect x="118" y="362" width="124" height="72" rx="14" fill="#4a3f3a"/><rect x="118" y="376" width="124" height="26" fill="#b98457"/><path d="M158 362l8-14h28l8 14z" fill="#4a3f3a"/><circle cx="180" cy="400" r="28" fill="#2f2825"/><circle cx="180" cy="400" r="18" fill="#6f8da3"/><circle cx="173" cy="393" r="5" fill="#dcecf4"/>${hands(skin, 118, 242, 420)}`,
  brush: (skin: string) =>
    `<path d="M112 396c0-34 34-50 66-46 34 4 58 24 52 48-6 20-30 10-38 22s-2 26-26 26c-30 0-54-20-54-50z" fill="#e3bd8f"/><circle cx="140" cy="386" r="9" fill="#e07a66"/><circle cx="164" cy="370" r="9" fill="#f0c24e"/><circle cx="192" cy="374" r="9" fill="#7f9b6d"/><circle cx="142" cy="412" r="9" fill="#5f7d95"/><path d="M248 318l-16 106" stroke="#b98457" stroke-width="7" stroke-linecap="round"/><path d="M244 322c0-16 6-22 8-30 6 10 8 20 2 32z" fill="#8c7bbf"/>${hands(skin, 124, 236, 424)}`,
  // The hands are only 10 apart, so they merge into one grip around the slanted handle, which
  // passes x 186 at their height.
  microphone: (skin: string) =>
    `<path d="M180 372l10 78" stroke="#4a3f3a" stroke-width="14" stroke-linecap="round"/><circle cx="178" cy="352" r="24" fill="#8b8f99"/><path d="M156 346h44M156 358h44M170 330v44M186 330v44" stroke="#6d717b" stroke-width="2.5"/><path d="M162 372h34" stroke="#f0c24e" stroke-width="7" stroke-linecap="round"/>${hands(skin, 182, 192, 420)}`,
  cup: (skin: string) =>
    `<path d="M170 348c-8-12 8-18 0-32M192 348c-8-12 8-18 0-32" stroke="#fff" stroke-width="5" fill="none" stroke-linecap="round" opacity=".75"/><path d="M216 378c26-4 26 36-4 34" fill="none" stroke="#fffaf0" stroke-width="9"/><path d="M144 362h74l-6 66c-2 10-60 10-62 0z" fill="#fffaf0"/><ellipse cx="181" cy="363" rx="37" ry="8" fill="#a9714b"/>${hands(skin, 146, 216, 408)}`,
  // The wrapping has to come after the flowers, because it covers the spot where the stems meet.
  flowers: (skin: string) =>
    `${flower(134, 346, '#f5a38f')}${flower(226, 346, '#f2a0a8')}${flower(158, 326, '#fffaf0')}${flower(204, 328, '#c9b6ea')}${flower(180, 350, '#f8c6cb')}<path d="M126 384q54 20 108 0l-26 70h-56z" fill="#f0d3a8"/><path d="M126 384q54 20 108 0l-8 22q-46 14-92 0z" fill="#ddb582"/>${hands(skin, 150, 210, 428)}`,
  // The straps run on to 460, past the canvas bottom at 450, so that no cut end shows.
  backpack: (skin: string) =>
    `<path d="M112 296C120 340 124 390 124 460M248 296C240 340 236 390 236 460" stroke="#e07a66" stroke-width="17" fill="none"/><path d="M113 330l14-2M247 330l-14-2" stroke="#fff6e2" stroke-width="5"/><rect x="160" y="356" width="40" height="84" rx="12" fill="#5f7d95"/><rect x="164" y="340" width="32" height="22" rx="7" fill="#f0c24e"/><path d="M160 384h40" stroke="#b7c9d6" stroke-width="6"/>${hands(skin, 162, 200, 410)}`,
} as const
