/** What the two sit or lie on, in centimetres. */
export const FURNITURE = {
  sofa: `<rect x="-62" y="-104" width="124" height="80" rx="20" fill="#d9a98a"/>
<rect x="-54" y="-54" width="108" height="34" rx="10" fill="#e8bd9f"/>
<rect x="-70" y="-72" width="22" height="62" rx="11" fill="#cf9c7c"/><rect x="48" y="-72" width="22" height="62" rx="11" fill="#cf9c7c"/>
<path d="M-56 -10V0M56 -10V0" stroke="#8a6a50" stroke-width="5" stroke-linecap="round"/>`,
  pillows: `<path d="M-90 -260H90V0H-90z" fill="#f6ecdc"/>
<rect x="-56" y="-196" width="56" height="56" rx="18" fill="#fffaf0"/><rect x="1" y="-196" width="56" height="56" rx="18" fill="#fffaf0"/>`,
  blanket: `<path d="M-90 -98Q-45 -106 0 -99T90 -100V60H-90z" fill="#b9cfe0"/>
<path d="M-90 -98Q-45 -106 0 -99T90 -100V-88Q45 -95 0 -87T-90 -86z" fill="#e4eef5"/>
<g fill="#fff8ec" opacity=".7"><circle cx="-34" cy="-66" r="3"/><circle cx="-6" cy="-52" r="3"/><circle cx="26" cy="-68" r="3"/><circle cx="-20" cy="-36" r="3"/><circle cx="14" cy="-34" r="3"/><circle cx="42" cy="-44" r="3"/></g>`,
}
